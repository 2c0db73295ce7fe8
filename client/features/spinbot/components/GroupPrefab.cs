/*
 * Steps through a list of amounts and shows the chosen one as chip text. Init has to come first,
 * with a list that is not empty, because Value reads the list by index. Init, a step and a turn of
 * the toggle all end in Refresh, which also calls Feature.TellConditions.
 */
using Source.Components.Touch;

namespace Source.Features.SpinBot.Components;

/// <summary>One of several values, chosen with plus and minus.</summary>
public sealed class GroupPrefab : Component
{
    public SkinableText? amountText;
    public DefaultButton? plusBtn, minusBtn;

    /// <summary>Without one the group is always on.</summary>
    public ToggleSlider? stopConditionToggle;
    public bool showChipsIcon;

    private List<long> _valueList = [];
    private int _index;

    public int Index => _index;
    public long Value => _valueList[_index];
    public bool IsOn => stopConditionToggle?.IsOn ?? true;

    public void Init(List<long> valueList, int index)
    {
        stopConditionToggle?.onValueChanged.Add(OnToggleChanged);
        (_valueList, _index) = (valueList, Math.Clamp(index, 0, valueList.Count - 1));
        Refresh();
        if (stopConditionToggle != null) Log.Print($"Toggle Status {IsOn}", Feature.LogTag);
    }

    public void Raise() => Move(1);
    public void Lower() => Move(-1);

    private void Move(int step)
    {
        // At either end a further step changes nothing.
        if (IsOn) _index = Math.Clamp(_index + step, 0, _valueList.Count - 1);
        Refresh();
    }

    private void OnToggleChanged(bool isOn)
    {
        Log.Print($"onToggleChanged {isOn}", Feature.LogTag);
        Refresh();
    }

    private void Refresh()
    {
        amountText!.Value = Value.ToChipString(withChipIcon: showChipsIcon);
        Feature.TellConditions();
    }
}
