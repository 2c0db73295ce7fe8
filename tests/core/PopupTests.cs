/*
 * Checks that a popup stays whole for about five seconds, fades, and opens again at full strength
 * even if it was closed halfway.
 */
using Engine;
using Source.Components.Misc;

namespace Tests.Core;

public class PopupTests
{
    [Fact]
    public void A_hint_fades_by_itself_and_comes_back_whole()
    {
        using var world = new ClientWorld();
        var hint = new SceneObject("Hint");
        hint.SetActive(false);
        var popup = hint.AddComponent<Popup>();
        var group = hint.GetComponent<CanvasGroup>()!;
        for (int time = 0; time < 2; time++)
        {
            popup.PopUp();
            ClientWorld.RunFrame(4.9);
            Assert.Equal(1, group.Alpha);
            // 5.5 seconds after opening it must be partly faded, neither whole nor gone.
            ClientWorld.RunFrame(0.6);
            Assert.InRange(group.Alpha, 0.01f, 0.99f);
            // Closed on its way out, it must not come back half faded.
            if (time == 0) popup.Close();
        }
        ClientWorld.RunFrame(1);
        Assert.Equal((false, 1f), (hint.ActiveSelf, group.Alpha));

        // Switched off like this, Toggle must leave the hidden popup hidden.
        popup.SetShowAble = false;
        popup.Toggle();
        Assert.False(hint.ActiveSelf);
    }
}
