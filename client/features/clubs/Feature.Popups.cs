using Source.Features.Clubs.Scenes;

namespace Source.Features.Clubs;

/// <content>The feature has one popup. What is to be said while it is open waits its turn.</content>
public sealed partial class Feature
{
    private readonly List<PopupLayouts.PopupData> _popups = [];
    private PopupLayouts.PopupData _shown;

    /// <summary>The player is reading one.</summary>
    public static bool HasPopup => App.Instance.Scenes.IsSceneOpen(PopupScene);

    /// <summary>Says it now, or after what is being said; the same thing never twice in a row.</summary>
    public static void ShowPopup(PopupLayouts.PopupData popupData)
    {
        var waiting = Instance._popups;
        if (HasPopup && (waiting.Count > 0 ? waiting[^1] : Instance._shown).SaysTheSameAs(popupData)) return;
        waiting.Add(popupData);
        Instance.ShowNextPopup();
    }

    /// <summary>That was the feature's own, or what something waited for.</summary>
    private void OnSceneRemoved(string address) => ShowNextPopup();

    private void ShowNextPopup()
    {
        var scenes = App.Instance.Scenes;
        // What waits for the screens of others holds up no answer to the player.
        int next = _popups.FindIndex(popup => !popup.ComesAfterOthers || !scenes.IsPopUpVisible());
        if (next < 0 || scenes.IsComing(PopupScene)) return;
        _shown = _popups[next];
        _popups.RemoveAt(next);
        var parameter = new SceneParameter("popupData", _shown);
        if (_shown.ComesAfterOthers) scenes.QueuePopupScene(PopupScene, parameter);
        else scenes.ShowPopupScene(PopupScene, parameter);
    }
}
