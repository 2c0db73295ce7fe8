using Desktop;

namespace Tests.Desktop;

public class OptionsTests
{
    [Fact]
    public void WhoMadeALinkCannotAddOptions()
    {
        // As Windows cuts it where the link itself has a quotation mark.
        var options = Options.Read(["--games", "9", "pellora://x", "--server", "http://elsewhere/", ""]);
        Assert.Equal((9, "pellora://x", null), (options.Games, options.Link, options.Server));
    }
}
