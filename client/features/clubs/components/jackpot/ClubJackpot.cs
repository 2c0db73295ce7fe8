/*
 * Draws the club's jackpot from Feature.Instance.ClubJackpot, in full with ClubJackpot and in
 * brief with JackpotOverviewCard. Both listen to Updated while enabled and leave their texts as
 * they are when no jackpot is known. The share pages are built on enabling, apart from Refresh,
 * which renews the amounts, names and blocked state. The last jackpot is requested only when asked
 * for. JackpotUser and JackpotHistoryWinner fill themselves through their setters once a prefab
 * has been copied.
 */
using Source.Features.Clubs.Network.Request;
using Source.Features.Clubs.Network.Response;

namespace Source.Features.Clubs.Components.Jackpot;

/// <summary>The cauldron in which the club's jackpot boils, who gets how much of it, and the last one that fell.</summary>
public sealed class ClubJackpot : Component
{
    private const int SharesOnAPage = 4;

    public SceneObject? currentJackpot, lastJackpot;
    public RemoteImage? slotIcon, h_slotIcon;
    public SkinableText? slotName, jackpot, winnerBonus, share, h_jackpot;
    public LocalizedText? noUserShares;
    public SceneObject? jackpotBlocked, winningShare;
    public DefaultButton? playSlotButton, historyButton;

    /// <summary>The shares, four to a page.</summary>
    public PageView? scrollSnap;
    public SceneObject? holderPrefab, paginationIndicatorPrefab, pagination;
    public JackpotUser? jackpotUserPrefab;
    public SceneObject? lastWinners;
    public JackpotHistoryWinner? historyWinnerPrefab, historySharerPrefab;

    private Tween? _counting;
    /// <summary>
    /// The amount that the latest count runs to, which the label may not have reached yet.
    /// </summary>
    private long _shown;
    private bool _isAsking;

    /// <summary>
    /// In expressions Clubs is this property; in a type such as Clubs.Jackpot.UserShare it is the
    /// namespace, needed because plain Jackpot would name the enclosing namespace here.
    /// </summary>
    private static Feature Clubs => Feature.Instance;

    protected override void OnEnable()
    {
        // Makes the count start from zero each time the view opens.
        _shown = 0;
        Clubs.Updated += Refresh;
        ListShares(Clubs.ClubJackpot?.payout?.UserShares ?? []);
        ShowCurrentJackpot();
        // It can be played for again when its rest is over, which nobody tells.
        this.DelayActionWithId("rest", () => Refresh(Clubs), 1, loops: -1, instant: true);
    }

    protected override void OnDisable()
    {
        Clubs.Updated -= Refresh;
        // A running count would go on writing to the label of a hidden view.
        _counting?.Kill();
        ListShares([]);
    }

    private void Refresh(Feature clubs)
    {
        if (clubs.ClubJackpot is not { } now) return;
        // Measured against the server's time, so the device's clock has no say. At the very moment
        // of BlockedUntil the jackpot is open again.
        bool isBlocked = now.BlockedUntil > App.Instance.Data.ServerTime;
        playSlotButton!.Disabled = isBlocked;
        jackpotBlocked!.SetActive(isBlocked);
        winningShare!.SetActive(!isBlocked);
        CountTo(now.amount);
        _ = slotIcon!.LoadUrl(now.Game?.RoundThumbnailUrl ?? "");
        slotName!.Value = now.Game?.Name ?? "";
        noUserShares!.SetReplacements("slotname", now.Game?.Name ?? "", "", "");
        winnerBonus!.Value = (now.payout?.winnerBonus ?? 0).ToChipString(true);
        share!.Value = now.MyShare.ToChipString(true);
        // ShowLastJackpot asks for history position 1, so there has to be at least one entry.
        historyButton!.SceneObject.SetActive(now.historyLength > 0);
    }

    /// <summary>
    /// Runs the label from the last target to the new one. With 1000 shown and 1500 coming in,
    /// _shown is 1500 at once; if 1800 follows halfway, the old count is killed and the new one
    /// runs from 1500 to 1800. An unchanged amount lets a running count finish, which matters
    /// because Refresh is repeated.
    /// </summary>
    private void CountTo(long amount)
    {
        if (amount == _shown) return;
        _counting?.Kill();
        _counting = TavoUtils.NumberStreamEffect(_shown, amount, 1, number => jackpot!.Value = number.ToChipString(true));
        _shown = amount;
    }

    // ---- the shares

    private void ListShares(List<Clubs.Jackpot.UserShare> shares)
    {
        // ToArray takes a snapshot first, so that destroying children cannot disturb the
        // enumeration.
        foreach (var old in scrollSnap!.Content!.SceneObject.Children.Concat(pagination!.Children).ToArray()) old.Destroy();
        scrollSnap.SceneObject.SetActive(shares.Count > 0);
        noUserShares!.SceneObject.SetActive(shares.Count == 0);
        // Nine shares give pages of 4, 4 and 1, with one indicator for each page.
        foreach (var onPage in shares.Chunk(SharesOnAPage))
        {
            var page = holderPrefab!.Copy(scrollSnap.Content.SceneObject);
            paginationIndicatorPrefab!.Copy(pagination);
            foreach (var entry in onPage)
            {
                var user = jackpotUserPrefab!.Copy(page);
                (user.UserID, user.Share) = (entry.userId, entry.chipAmount);
            }
        }
        // Up to four shares fit on a single page, which needs no indicators.
        pagination.SetActive(shares.Count > SharesOnAPage);
    }

    // ---- the buttons

    public void PlayJackpot() => Clubs.ClubJackpot?.Game?.Play();

    public void ShowCurrentJackpot() => Turn(toLast: false);

    public async void ShowLastJackpot()
    {
        // Further presses are ignored until the answer is there, so two answers cannot fill the
        // list at once.
        if (_isAsking) return;
        _isAsking = true;
        JackpotHistoryResponse? answer = await new JackpotHistoryRequest(1).RequestAsync();
        // The view may have been destroyed during the await; its widgets must not be touched then.
        if (!this.IsAlive()) return;
        _isAsking = false;
        if (answer?.Data is not { } last)
        {
            Feature.ShowPopup(Scenes.PopupLayouts.NotificationNotSent());
            return;
        }
        // Cleared only after a usable answer, so a failed call leaves the earlier list and the
        // current view in place.
        lastWinners!.DestroyChildren();
        _ = h_slotIcon!.LoadUrl(last.Game?.RoundThumbnailUrl ?? "");
        h_jackpot!.Value = last.amount.ToChipString(true);
        // Only an entry whose Winner is true gets the winner's prefab; setting Share then fills
        // the copy.
        foreach (var entry in last.payout?.UserShares ?? [])
            (entry.Winner == true ? historyWinnerPrefab : historySharerPrefab)!.Copy(lastWinners).Share = entry;
        Turn(toLast: true);
    }

    private void Turn(bool toLast)
    {
        currentJackpot!.SetActive(!toLast);
        lastJackpot!.SetActive(toLast);
    }
}

/// <summary>A member and what he would get if it fell now.</summary>
public sealed class JackpotUser : Component
{
    public Avatar? avatar;
    public SkinableText? username, share;
    public LocalizedText? betSize;

    private string _userId = "";

    public string UserID
    {
        get => _userId;
        set
        {
            // Setting the same id again costs no second lookup or avatar.
            if (value == _userId) return;
            _userId = value;
            if (Feature.Instance.GetClubMember(value) is not { } member) return;
            avatar!.ShowPlayer(value);
            username!.Value = (member.AvatarData?.Name ?? "").AsTyped();
            betSize!.SetReplacements("amount", (member.LastMaxBet ?? 0).ToChipString(), "", "");
        }
    }

    public long Share { set => share!.Value = value.ToChipString(true); }
}

/// <summary>What somebody got of the last one, whether he is still there or not.</summary>
public sealed class JackpotHistoryWinner : Component
{
    public Avatar? avatar;
    public SkinableText? userName, share;
    public LocalizedText? betSize;

    public Clubs.Jackpot.UserShare Share
    {
        set
        {
            // Somebody who has left is not found among the members, so his bet becomes 0 and is
            // shown as "---".
            long bet = Feature.Instance.GetClubMember(value.userId)?.LastMaxBet ?? 0;
            avatar!.ShowPlayer(value.userId);
            share!.Value = value.chipAmount.ToChipString(true);
            betSize!.SetReplacements("amount", bet == 0 ? "---" : bet.ToChipString(), "", "");
            // The name comes from the avatar cache instead of the member list, so it can be found
            // for those who have left, too.
            AvatarDataCache.Load([value.userId], found =>
            {
                // The callback can come after the card is gone, or without data for this id; the
                // name is left alone in both cases.
                if (userName.IsAlive() && found.GetValueOrDefault(value.userId) is { } data) userName!.Value = (data.Name ?? "").AsTyped();
            });
        }
    }
}

/// <summary>The club's jackpot on its first page.</summary>
public sealed class JackpotOverviewCard : Component
{
    public RemoteImage? slotIcon;
    public SkinableText? slotName, jackpot, jackpotShare;

    protected override void OnEnable()
    {
        Feature.Instance.Updated += Refresh;
        // Updated tells only of later changes, so the present state is drawn by hand.
        Refresh(Feature.Instance);
    }

    protected override void OnDisable() => Feature.Instance.Updated -= Refresh;

    private void Refresh(Feature clubs)
    {
        if (clubs.ClubJackpot is not { } now) return;
        _ = slotIcon!.LoadUrl(now.Game?.RoundThumbnailUrl ?? "");
        slotName!.Value = now.Game?.Name ?? "";
        jackpot!.Value = now.amount.ToChipString(true);
        jackpotShare!.Value = now.MyShare.ToChipString(true);
    }
}
