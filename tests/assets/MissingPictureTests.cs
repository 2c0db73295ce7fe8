/*
 * Shows a RemoteImage that was given no address and expects black, not a white panel.
 */
using Engine;
using Source.Components.Common;
using Tests.Drawing;

namespace Tests.Assets;

public class MissingPictureTests : PictureTest
{
    [Fact]
    public void APictureThatIsNotThereIsNoWhitePanel()
    {
        var image = Add<RemoteImage>(Root, 0, 0, 100, 100);
        image.Show();
        Frames(1);
        AssertSeen(Color.Black, 0, 0);
    }
}
