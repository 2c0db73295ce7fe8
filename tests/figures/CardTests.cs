/*
 * Turns a two-sided card and checks, by the colours drawn and by what the pointer hits, which side
 * is up and that the back is not mirrored. The constructor builds the card under Root; the tests
 * turn it, let frames pass and look with AssertBack.
 */
using System.Numerics;
using Engine;
using Tests.Drawing;

namespace Tests.Figures;

public class CardTests : PictureTest
{
    private static readonly Color Red = new(1, 0, 0), Green = new(0, 1, 0), Blue = new(0, 0, 1);
    private readonly Card _card;

    /// <summary>A red front; a back that is green at its left and blue at its right.</summary>
    public CardTests()
    {
        var thing = new SceneObject("card", Root);
        thing.Box.Size = new Vector2(100, 100);
        var front = Panel(thing, 0, 0, 100, 100, Red).SceneObject;
        var back = Panel(thing, 0, 0, 100, 100, Green).SceneObject;
        // Covers the right half of the green panel, from 0 to 50, so a mirrored back would show
        // its colours swapped.
        Panel(back, 25, 0, 50, 100, Blue);
        _card = thing.AddComponent<Card>();
        (_card.Front, _card.Back) = (front, back);
        // Off and on around the rotation, so that the card becomes active with its back already
        // turned half round.
        thing.SetActive(false);
        back.Transform.LocalRotation = new Vector3(0, 180, 0);
        thing.SetActive(true);
    }

    private void AssertBack(float x = 0)
    {
        // Looks at the middle of either half; x is where the card's centre should be.
        AssertSeen(Green, x - 25, 0);
        AssertSeen(Blue, x + 25, 0);
    }

    [Fact]
    public void ATurnedCardShowsItsBackTheRightWayRound()
    {
        Frames(2);
        AssertSeen(Red, -25, 0);
        // The pointer has the card's middle at (640, 360); the hidden side must not be the one hit
        // there.
        Assert.Equal(_card.Front, Pointers.ObjectAt(new Vector2(640, 360)));
        _card.Turn(0.5);
        Frames(40);
        Assert.False(_card.FaceUp);
        AssertBack();
        Assert.NotEqual(_card.Front, Pointers.ObjectAt(new Vector2(640, 360)));
    }

    /// <summary>Whatever the moment: also edge-on, when nothing of the card is seen, and into a parent that itself lies on its face.</summary>
    [Theory]
    [InlineData(10, false)]
    [InlineData(15, false)]
    [InlineData(20, false)]
    [InlineData(40, true)]
    public void ACardMayChangeItsParentWhileItTurns(int frames, bool intoTurned)
    {
        var pile = new SceneObject("pile", Root);
        (pile.Box.AnchoredPosition, pile.Box.LocalScale) = (new Vector2(200, 0), new Vector3(0.5f));
        if (intoTurned) pile.Box.LocalRotation = new Vector3(0, 180, 30);
        _card.Turn(0.5);
        Frames(frames);
        _card.SceneObject.SetParent(pile);
        // Adds up to 41 frames in each case, enough for the half-second turn of about 30 frames.
        Frames(41 - frames);
        // The card is still seen around x = 0, although the pile lies at 200 in half size:
        // changing the parent keeps the place, size and turn on the screen.
        AssertBack();
        _card.SceneObject.SetParent(Root);
        Frames(1);
        AssertBack();
        // Under the half-sized pile the local scale had to make up for the difference; back under
        // Root it must be 1 again.
        Assert.Equal(1, _card.Transform.LocalScale.Y, 0.001f);
    }
}
