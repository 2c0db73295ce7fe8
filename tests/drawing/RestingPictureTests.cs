/*
 * Checks that a texture gives up its picture after ten frames without use and has it again once
 * Image is read.
 */
using Engine;
using SkiaSharp;

namespace Tests.Drawing;

public class RestingPictureTests
{
    [Fact]
    public void APictureThatRestsIsThereAgainWhenItIsDrawn()
    {
        using var pixels = new SKBitmap(3, 2);
        var file = pixels.Encode(SKEncodedImageFormat.Png, 100).ToArray();
        var texture = Texture.Decode(() => SKData.CreateCopy(file))!;
        for (int i = 0; i < 10; i++) BakedPicture.NextFrame();
        texture.Rest();
        // The size is still known while the picture itself is gone.
        Assert.Equal((true, 3, 2), (texture.Rests, texture.Width, texture.Height));
        Assert.Equal(3, texture.Image!.Width);
        // What is on the screen stays.
        texture.Rest();
        Assert.False(texture.Rests);
    }
}
