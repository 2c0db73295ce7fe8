using System.IO.Pipelines;
using System.Text;
using Engine;
using SkiaSharp;

namespace Tests.Web;

public class ScreenCastTests
{
    /// <summary>The browser sends two pictures without waiting. The first takes longer to read, and a page that stands still sends no third one.</summary>
    [Fact]
    public void TheNewestPictureStaysHoweverLongAnOlderOneTakes()
    {
        var browser = new Pipe();
        using var commands = new MemoryStream(1 << 16); // read while it is written: it must not grow
        var pictures = new ScreenCast(new DevTools(Stream.Synchronized(commands), browser.Reader.AsStream()), "page", 8, 8);
        using (var answers = browser.Writer.AsStream())
        {
            answers.Write(Frame(4000));
            answers.Write(Frame(8));
            Texture? seen = null;
            for (var patience = new Patience(); CountRead() < 2 && patience.Wait();) pictures.TryTake(out seen);
            pictures.TryTake(out seen);
            Assert.Equal(8, seen?.Width);
        }
        pictures.Dispose();

        // Each one that was read is answered.
        int CountRead() => Encoding.UTF8.GetString(commands.GetBuffer().AsSpan(0, (int)commands.Length)).Split("screencastFrameAck").Length - 1;
    }

    private static byte[] Frame(int size)
    {
        using var bitmap = new SKBitmap(size, size);
        var data = Convert.ToBase64String(bitmap.Encode(SKEncodedImageFormat.Jpeg, 80).AsSpan());
        return Encoding.UTF8.GetBytes($$$"""{"method":"Page.screencastFrame","sessionId":"page","params":{"data":"{{{data}}}","sessionId":1}}""" + "\0");
    }
}
