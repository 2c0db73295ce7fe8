/*
 * Hosts the calendar's three views and keeps the data fresh while they are open. Initialize closes
 * the scene if there is no data; otherwise it starts the sounds and asks for the calendar anew at
 * every heartbeat until OnDestroy. The help button picks its page by the view that is active.
 */
using Source.Events.DailyBonusCalendar.Components;
using Source.Events.DailyBonusCalendar.Components.Calendar;
using Source.Events.DailyBonusCalendar.Components.Lottery;
using Source.Events.DailyBonusCalendar.Components.Talents;
using Source.Network.Endpoints.Heartbeat;

namespace Source.Events.DailyBonusCalendar.Scenes;

/// <summary>The calendar: its days, its raffle and its workshop.</summary>
public sealed class MainScene : SceneController
{
    private const string Sounds = "sounds";

    public CalenderView? calendarView;
    public RaffleView? raffleView;
    public TalentsFactoryView? talentsView;

    private static Event Calendar => Event.Instance;

    public override void Initialize(SceneParameter sceneParameter)
    {
        if (Calendar.Data == null)
        {
            CloseScene();
            return;
        }
        this.DelayAction(() =>
        {
            SoundController.PlayIntro();
            PlayAmbient();
        }, 0.2);
        // The heartbeat source belongs to the app and outlives this scene, so OnDestroy must
        // remove the handler, or requests would go on after it.
        App.Instance.Data.HeartbeatReceived += OnHeartbeat;
    }

    /// <summary>A new day may have begun while the player looks at the old one.</summary>
    private static void OnHeartbeat(HeartbeatRequest heartbeat) => _ = Calendar.RequestInitData();

    private void PlayAmbient()
    {
        SoundController.PlayAmbientFx();
        // Each call books the next, 10 to 29 seconds later, as the upper bound is excluded.
        this.DelayActionWithId(Sounds, PlayAmbient, Random.Shared.Next(10, 30));
    }

    public void OnCalenderButtonClicked()
    {
        if (calendarView!.IsActive) calendarView.DaysManager.ScrollToFirstOpenDay();
    }

    public void OnHelpButtonClicked()
    {
        if (calendarView!.IsActive) Calendar.ShowHelpLayer(HelpScene.HelpLayerScreen.HowTo);
        else if (raffleView!.IsActive) Calendar.ShowHelpLayer(HelpScene.HelpLayerScreen.Raffle);
        else if (talentsView!.IsActive) Calendar.ShowHelpLayer(HelpScene.HelpLayerScreen.Talents);
    }

    protected override void OnRequestCloseScene()
    {
        base.OnRequestCloseScene();
        Source.Features.PrizeTool.Feature.Instance?.Request();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The app may already be gone when the scene is destroyed.
        if (App.Instance is { } app) app.Data.HeartbeatReceived -= OnHeartbeat;
    }
}
