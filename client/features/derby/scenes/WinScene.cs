using Competitions2;
using Source.AssetManagement.Assets;
using Source.Core.L10n;
using Source.Events.Derby.Components;

namespace Source.Events.Derby.Scenes;

/// <summary>The finish, and what it brought.</summary>
public sealed class WinScene : SceneController
{
    public FinishLine? finishLine;
    public SceneObject? summary;
    public SkinableText? winAmountLabel, userNameLabel, loseResultLabel;

    /// <summary>Chips and what lay on the way, or only that.</summary>
    public SceneObject? gameObjectWinWithAmountContent, gameObjectWinOnlyContent;

    /// <summary>Shown to everybody but the first.</summary>
    public SceneObject? loseContent;

    /// <summary>Shown only to him.</summary>
    public List<SceneObject> winContent = [];
    public List<PlaceReward> rewards = [];
    public SkinableImage? placeIcon;
    public ChipsStream? chips;

    /// <summary>The way out for who has won something, and for who has not.</summary>
    public SceneObject? collect, leave;

    /// <summary>Announces what was picked up, if there is anything.</summary>
    public SceneObject? onTheWay;

    /// <summary>Lower when there is nothing to collect.</summary>
    public Box? board;

    private const float WithoutReward = 66;

    private List<RewardHelper.Reward> _won = [];

    public override void Initialize(SceneParameter parameter)
    {
        summary?.SetActive(false);
        int place = Math.Max(1, parameter.GetValueAs<int>("place"));
        finishLine?.StartAnimation(parameter.GetValueAs<List<Racer>>("racers") ?? [], place);
        long amount = parameter.GetValueAs<long>("rewardAmount");
        winAmountLabel?.Value = amount.ToChipString() + TextIcons.Chip(SkinManager.ActiveSkin);
        gameObjectWinWithAmountContent?.SetActive(amount != 0);
        gameObjectWinOnlyContent?.SetActive(amount == 0);
        _won = [new SerializedReward { Type = "chips", Amount = $"{amount}" }.ToReward()];
        userNameLabel?.Value = App.Instance.Data.User.UserName.AsTyped();
        ShowPlace(place);
        bool hasWon = ShowRewards(parameter.GetValueAs<List<GameStepReward>>("rewards") ?? [], parameter.GetValueAs<int>("rewardProgress")) || amount > 0;
        collect?.SetActive(hasWon);
        leave?.SetActive(!hasWon);
        onTheWay?.SetActive(hasWon);
        if (hasWon) return;
        board?.Size -= new System.Numerics.Vector2(0, WithoutReward);
        // There the empty places would lie on the text.
        rewards.ForEach(place => place.SceneObject.SetActive(false));
    }

    private void ShowPlace(int place)
    {
        placeIcon?.Address = "derby/game/win/winlayer/place_" + place;
        winContent.ForEach(part => part.SetActive(place == 1));
        loseContent?.SetActive(place > 1);
        if (place > 1)
            loseResultLabel?.Value = App.Instance.Localization.GetTranslatedText("derby.place" + place, place == 4 ? new TextReplacement("place", place.ToString()) : null);
        _ = Jukebox.PlayOneShot(place == 1 ? "derby/sounds/win" : "derby/sounds/finished");
    }

    /// <returns>Whether the player has picked up any.</returns>
    private bool ShowRewards(List<GameStepReward> steps, int progress)
    {
        bool hasAny = false;
        for (int i = 0; i < rewards.Count; i++)
        {
            if (i >= steps.Count) rewards[i].SceneObject.SetActive(false);
            else if (progress >= steps[i].Progress.ToInt())
            {
                rewards[i].Set(steps[i]);
                hasAny = true;
                if (steps[i].Reward is { } found) _won.Add(AdditionalReward.ToReward(found));
            }
        }
        return hasAny;
    }

    public void OnTapCollect()
    {
        Event.Instance.Service?.SendCollectCommand();
        chips?.MakeItRain(_won);
        CloseScene();
    }
}
