namespace Source.Events.RamsesBug.Components;

/// <summary>What a door holds, coloured by how much that is among the others.</summary>
public sealed class Prize : Component
{
    public Color lowerEndColor = new(0.15f, 0.23f, 0.5f), upperEndColor = new(0.85f, 0.5f, 0);
    public SkinableText? text;

    public void SetupField(List<long> amounts, int index)
    {
        long amount = amounts[index], most = amounts.Max();
        float ratio = most == 0 ? 0 : Math.Clamp((float)((decimal)amount / most), 0, 1);
        text!.Value = amount.ToNarrowChipString();
        text.Color = Color.Lerp(lowerEndColor, upperEndColor, ratio);
    }
}
