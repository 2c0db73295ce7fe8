using Source.Components.SwitchView;
using Source.Events.MegaFlashWin.Network;

namespace Source.Events.MegaFlashWin.Components;

/// <summary>A way to open games: the layer closes when they are open, and stays when the player has to know why not.</summary>
public abstract class BuyView : SwitchViewController
{
    public LocalizedText? remainingTime, timeBundle;

    /// <summary>Says that the backend did not do it.</summary>
    public Popup? trouble;

    /// <summary>Lies over all offers while one is being bought.</summary>
    public SceneObject? buying;

    protected Game? _game;

    protected static Event Storm => Event.Instance;

    public virtual void Setup(Game game)
    {
        _game = game;
        remainingTime?.Suffix = " " + (Storm.ExpireDate - App.Instance.Data.ServerTime).ToTimeLeftText();
    }

    /// <summary>Near the end of the storm a week is hardly more than a day: the player sees what he pays for.</summary>
    protected static void SetPeriod(LocalizedText? text, Period? period)
    {
        if (period != null) text?.SetReplacements("period", period.TimeLeft.Readable(seconds: true, minutes: true, hours: true, maxFlags: 2).TrimEnd(), "", "");
    }

    protected static string Price(int jokers) => $"{jokers}{TextIcons.JokerBig}";

    protected void Buy(UnlockRequest request, int price, string goods)
    {
        if (buying!.ActiveSelf) return;
        buying.SetActive(true);
        request.Request(answer =>
        {
            if (!this.IsAlive()) return;
            _ = Jukebox.PlayOneShot("megaflashwin/sounds/unlocked");
            SceneObject.Scene!.GetSceneController()?.CloseScene();
            _game!.Play();
        }, error => Fail(error, price, goods));
    }

    private void Fail(RequestError error, int price, string goods)
    {
        Log.Warning($"Mega-Flash-Win {goods} couldn't be purchased. Error: {error.Message}");
        if (!this.IsAlive()) return;
        buying!.SetActive(false);
        if (!App.Instance.Data.User.TryJokerBailout(price, () => { })) trouble?.PopUp();
    }
}
