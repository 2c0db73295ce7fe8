using System.Numerics;
using Source.Events.BlitzBingo.Network;

namespace Source.Events.BlitzBingo.Components;

/// <summary>A number on the ticket: open, hit, missed, or a letter of a full line.</summary>
public sealed class NumberField : DefaultButton
{
    private const double BetweenLetters = 0.12;
    private static readonly string[] Colours = ["red", "orange", "yellow", "green", "blue"];

    public SkinableText? numberLabel;
    public SceneObject? bingoOverlay, drawnOverlay;

    /// <summary>One for each place of a line.</summary>
    public Image[] letters = [];
    public SkinableImage? hitOverlay;
    public Image? flash;

    public int Column { get; private set; }
    public int Row { get; private set; }
    public bool Drawn { get; private set; }

    /// <summary>The player tapped it, and it was a hit.</summary>
    public bool IsClicked { get; private set; }

    /// <summary>Its number was drawn, and nobody tapped it in time. He still may.</summary>
    public bool Missed { get; private set; }

    /// <summary>Its hit has been shown.</summary>
    public bool WasHit { get; private set; }

    public bool IsActivate => Drawn && IsClicked;

    protected override void OnCreate()
    {
        base.OnCreate();
        flash?.SceneObject.SetActive(false);
    }

    public void Initialize(Bingo2GameGetResponse.TicketBall ticketBall)
    {
        (Column, Row) = (ticketBall.Column, ticketBall.Row);
        hitOverlay?.Address = $"blitzbingo/fields/hit-{ColourOf(Column)}";
        UpdateField(ticketBall, true);
    }

    /// <summary>Numbers of one column have balls of one colour.</summary>
    public static string ColourOf(int column) => Colours[column is >= 1 and <= 5 ? column - 1 : ^1];

    /// <returns>Whether it is a hit that has not been shown yet.</returns>
    public bool UpdateField(Bingo2GameGetResponse.TicketBall ticketBall, bool skipAnimations)
    {
        (Drawn, IsClicked) = (ticketBall.Drawn, ticketBall.Clicked);
        if (skipAnimations && Drawn) Missed = true;
        numberLabel?.Value = ticketBall.Number.ToString();
        ShowMarks();
        if (!IsClicked || WasHit) return false;
        WasHit = true;
        if (skipAnimations) return false;
        if (flash != null)
        {
            flash.SceneObject.SetActive(true);
            flash.FadeTo(0, 1).From(1).SetDelay(0.1);
            flash.FlashSoftMask(1.5);
        }
        hitOverlay.Flash(0.6, 2);
        hitOverlay?.Transform.PunchScale(new Vector3(0.2f, 0.2f, 0), 0.3);
        return true;
    }

    /// <summary>Its ball has left the row.</summary>
    public void CheckIfMissed()
    {
        if (!Drawn || WasHit) return;
        Missed = true;
        ShowMarks();
    }

    private void ShowMarks()
    {
        drawnOverlay?.SetActive(Missed && !IsClicked);
        hitOverlay?.SceneObject.SetActive(IsClicked);
        numberLabel?.ColorAddress = IsClicked ? Column == 3 ? "colors/umber" : "colors/white" : Missed ? "colors/mauve" : "colors/umber";
    }

    /// <summary>Along a full line the letters appear one after the other.</summary>
    public void Bingo(int letterIndex)
    {
        foreach (var other in letters) other.SceneObject.SetActive(false);
        bingoOverlay?.SetActive(true);
        this.DelayActionWithId("letter", () =>
        {
            var letter = letters[letterIndex];
            letter.SceneObject.SetActive(true);
            bingoOverlay?.GetComponentInChildren<Image>().FlashSoftMask(0.3, 1);
            letter.FlashSoftMask(1.5, 2);
            letter.Transform.PunchScale(new Vector3(1.1f), 0.5, 10, 1);
        }, letterIndex * BetweenLetters);
    }
}
