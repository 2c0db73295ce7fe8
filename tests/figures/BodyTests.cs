/*
 * Lets bodies fall, bounce, be pulled and be carried on a test screen, and compares where they are
 * after a counted number of frames. Tests build bodies with Put, advance with Frames and read back
 * positions, velocities or contacts. Positions are those of centres, y grows upwards, and sixty
 * frames make one second; the expected numbers follow from that, with tolerances for the
 * simulation's steps.
 */
using System.Numerics;
using Engine;
using Tests.Controls;

namespace Tests.Figures;

public class BodyTests : ScreenTest
{
    private Body Put(string name, float x, float y, float width, float height, BodyKind kind = BodyKind.Free, Action<Body>? with = null)
    {
        var box = Area(Screen.SceneObject, name, x, y, width, height);
        // Switched off while the body is added and configured, so that it first becomes active
        // with its kind and the settings from `with` in place.
        box.SceneObject.SetActive(false);
        var body = box.SceneObject.AddComponent<Body>();
        body.Kind = kind;
        with?.Invoke(body);
        box.SceneObject.SetActive(true);
        return body;
    }

    [Fact]
    public void ABoxFallsOnTheFloorAndRestsUntilTheFloorGoes()
    {
        var floor = Put("floor", 0, -200, 800, 20, BodyKind.Fixed);
        var box = Put("box", 0, 0, 60, 60);
        var met = new List<BodyContact>();
        int left = 0;
        box.Touched.Add(met.Add);
        box.Left.Add(_ => left++);
        Frames(120);
        // The floor's upper edge is at -200 + 10 = -190, and half the box is 30, so its centre
        // rests at -160.
        Assert.Equal(-160, box.Box.AnchoredPosition.Y, 1.5f);
        var contact = Assert.Single(met);
        // The normal points from the other body towards this one, here from the floor up to the
        // box.
        Assert.Equal((floor, new Vector2(0, 1)), (contact.Other, Vector2.Round(contact.Normal)));
        // It fell 160 units, 100 of which are a metre.
        Assert.Equal(MathF.Sqrt(2 * 981 * 160), contact.Speed, 25f);
        Assert.Equal([floor], box.Touching);

        // Removing the floor must end the contact, report it once and let the box fall on.
        floor.SceneObject.SetActive(false);
        Frames(30);
        Assert.Equal((1, 0), (left, box.Touching.Count));
        Assert.True(box.Box.AnchoredPosition.Y < -200);
    }

    [Fact]
    public void BallsOfOneGroupPassThroughEachOtherAndBounceOffWalls()
    {
        Put("wall", 300, 0, 20, 400, BodyKind.Fixed);
        Body Ball(float x, float speed) => Put("ball", x, 0, 40, 40, with: b =>
            (b.Shape, b.Gravity, b.Bounce, b.Friction, b.Group, b.Velocity) = (BodyShape.Circle, 0, 1, 0, "balls", new Vector2(speed, 0)));
        Body one = Ball(0, 300), other = Ball(200, -300);
        Frames(40);
        Assert.True(other.Box.AnchoredPosition.X < 10);
        // The balls met near x = 100 after some twenty frames; an unchanged speed shows that they
        // passed through each other.
        Assert.Equal(300, one.Velocity.X, 1f);
        Frames(40);
        // The wall's face is at 290 and the radius is 20, so the first ball turns at 270, after
        // about 54 frames.
        Assert.Equal(-300, one.Velocity.X, 1f);
        Assert.Equal(-300, other.Velocity.X, 1f);
    }

    [Fact]
    public void ThePointerPullsABodyOnASpring()
    {
        // Without gravity the spring settles right at the pointer, and the flight after release is
        // level.
        var box = Put("box", 0, 0, 60, 60, with: b => b.Gravity = 0);
        box.SceneObject.AddComponent<PointerSpring>();
        var middle = ScriptedInput.PlaceOf(box.Box);
        Input.PressPointer(middle);
        Frames(1);
        Input.MovePointer(middle + new Vector2(150, 50));
        Frames(90);
        Assert.Equal(150, box.Box.AnchoredPosition.X, 2f);
        Assert.Equal(50, box.Box.AnchoredPosition.Y, 2f);
        Input.ReleasePointer(middle + new Vector2(150, 50));
        Frames(1);
        box.Velocity = new Vector2(-200, 0);
        Frames(60);
        // Once released, nothing holds the box: 150 - 200 in one second gives -50.
        Assert.Equal(-50, box.Box.AnchoredPosition.X, 6f);
    }

    [Fact]
    public void WhoeverMovesTheObjectMovesTheBody()
    {
        var lift = Put("lift", 0, -100, 300, 20, BodyKind.Guided);
        // Starts 5 units above its resting place of -60 on the lift, and drops onto it.
        var box = Put("box", 0, -55, 60, 60);
        Frames(30);
        lift.Box.MoveTo(new Vector2(0, 100), 1);
        Frames(90);
        // The lift stops at 100; its half height of 10 and the box's 30 make 140.
        Assert.Equal(140, box.Box.AnchoredPosition.Y, 3f);
        // Setting the position must take the body along. At 400 it is beyond the lift's edge at
        // 150, so it falls, about 14 units in ten frames.
        box.Box.AnchoredPosition = new Vector2(400, 0);
        Frames(10);
        Assert.Equal(400, box.Box.AnchoredPosition.X, 0.5f);
        Assert.InRange(box.Box.AnchoredPosition.Y, -40, -5);
    }

    [Fact]
    public void PointsAndLinesFindBodies()
    {
        Body near = Put("near", 0, 0, 60, 60, BodyKind.Fixed), far = Put("far", 200, 0, 60, 60, BodyKind.Fixed);
        var scene = Screen.SceneObject.Scene!;
        Assert.Equal([near], Body.At(scene, new Vector2(25, 25)));
        Assert.Empty(Body.At(scene, new Vector2(100, 0)));
        // Bodies come in the order in which the line meets them, and this one starts at the right.
        Assert.Equal([far, near], Body.Along(scene, new Vector2(400, 0), new Vector2(-400, 0)));
    }
}
