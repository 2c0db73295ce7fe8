/*
 * Draws a chapter with its logo, title, count of cards and badges, and passes taps on through
 * OnChapterClicked. Setting ChapterData draws the values that hold for everyone, then those of the
 * player over them. Updates of the feature look the chapter up again by its slug and go through
 * the same setter. Reveal makes a card visible that OnCreate has scaled to nothing.
 */
using System.Numerics;

namespace Source.Features.Symbols.Components;

/// <summary>A chapter as a card that rises out of its book.</summary>
public sealed class ChapterCard : Component
{
    /// <summary>Tells the chapter that was tapped.</summary>
    public event Action<Chapter>? OnChapterClicked;

    /// <summary>Others are seen only after <see cref="Reveal"/>.</summary>
    public bool revealedOnAwake;
    public SkinableImage? card;
    public AlbumPicture? logo;
    public SkinableText? title, collected;
    public ParticleEmitter? particles;
    public Box? pivot;
    public SceneObject? newBadge, betterBadge, completedBadge;

    private Chapter? _chapterData;
    /// <summary>
    /// Once false it masks the three badges in DisplayUserValues, so later updates cannot switch
    /// them on again.
    /// </summary>
    private bool _hasBadges = true;

    public Transform? Pivot => pivot;

    public Chapter? ChapterData
    {
        get => _chapterData;
        // Null is stored but leaves the last chapter on the screen; taps and updates then do
        // nothing.
        set
        {
            _chapterData = value;
            if (value == null) return;
            DisplayGlobalValues();
            DisplayUserValues();
        }
    }

    protected override void OnCreate()
    {
        Feature.Instance.Updated += SymbolsDataUpdated;
        if (!revealedOnAwake) Transform.LocalScale = Vector3.Zero;
    }

    /// <summary>
    /// Takes back the subscription made in OnCreate, so that a destroyed card is not called. The
    /// feature itself may be gone by then.
    /// </summary>
    protected override void OnDestroy() => Feature.Instance?.Updated -= SymbolsDataUpdated;

    public void SymbolsDataUpdated(Feature data)
    {
        if (_chapterData != null && data.GetChapter(_chapterData.slug) is { } chapter) ChapterData = chapter;
    }

    public void DisplayGlobalValues()
    {
        var chapter = _chapterData!;
        card.Picture("symbols/cards/set_card_" + chapter.theme.ToString().ToLowerInvariant());
        logo?.Show(Look.Logo(chapter), chapter.ChapterLogoUrl);
        title?.Value = Look.Title(chapter.title);
        // Stands for players without a UserChapter; for the others DisplayUserValues replaces the
        // 0 right after, as in 4/9.
        collected?.Value = $"0/{chapter.CardCount}";
    }

    public void DisplayUserValues()
    {
        // Without a UserChapter the badges keep the state they had.
        if (_chapterData?.UserChapter is not { } own) return;
        collected?.Value = $"{own.CollectedCardAmount}/{_chapterData.CardCount}";
        newBadge?.SetActive(_hasBadges && own.HasNewCards);
        betterBadge?.SetActive(_hasBadges && own.HasBetterCards);
        completedBadge?.SetActive(_hasBadges && own.isCompleted);
    }

    /// <summary>For good: the album's news bring none back.</summary>
    public void HideBadges()
    {
        _hasBadges = false;
        newBadge?.SetActive(false);
        betterBadge?.SetActive(false);
        completedBadge?.SetActive(false);
    }

    public void Reveal()
    {
        _ = Jukebox.PlayOneShot("symbols/sound/pop", AudioManager.Channel.SFX, 1, 1);
        EmitStars();
        // OutBack overshoots the full size a little before it settles at 1.
        Transform.ScaleTo(1, 0.5).SetEase(Ease.OutBack);
    }

    public void EmitStars() => particles?.Play();

    public void CardClicked()
    {
        if (_chapterData != null) OnChapterClicked?.Invoke(_chapterData);
    }
}
