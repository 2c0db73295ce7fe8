using System.Text.Json;

namespace Engine;

/// <content>Showing and hiding, and what the page would open beside itself.</content>
public sealed partial class WebPage
{
    private const string DialogFunction = "tellPlayer";

    private readonly List<string> _opened = [];
    private string? _cover;
    private bool _isVisible = true, _isCovered, _isSwitching;

    /// <summary>The page has a message for the player, and goes on without waiting for him.</summary>
    public event Action<string>? DialogShown;

    /// <summary>The player pressed something that opens another window. None opens; whoever listens may show the address elsewhere.</summary>
    public event Action<string>? WindowRequested;

    /// <summary>A hidden page knows it, and nearly stands still.</summary>
    public bool Visible
    {
        get => _isVisible;
        set
        {
            _isVisible = value;
            _ = FollowVisibility();
        }
    }

    /// <summary>A page is hidden by an empty one in front of it. One step after the other, however fast the wishes change.</summary>
    private async Task FollowVisibility()
    {
        if (_isSwitching) return;
        _isSwitching = true;
        try
        {
            while (_browser is { } browser && _isCovered == _isVisible)
            {
                // Else the page believes that it is seen.
                Post("Emulation.setFocusEmulationEnabled", new { enabled = _isCovered });
                if (_isCovered)
                {
                    await browser.Tools.CallAsync("Target.closeTarget", new { targetId = _cover });
                    _ = WaitForNewLookAsync(); // the last picture is one of the cover
                }
                else _cover = (await browser.Tools.CallAsync("Target.createTarget", new { url = "about:blank" })).GetProperty("targetId").GetString();
                _isCovered = !_isCovered;
            }
        }
        catch (DevToolsException)
        {
            // The browser is gone; the next one begins visible.
        }
        finally
        {
            _isSwitching = false;
            CloseStrangers();
        }
    }

    private void HearNewWindow(JsonElement info)
    {
        string id = info.GetProperty("targetId").GetString()!;
        if (info.GetProperty("type").GetString() == "page" && id != _target) _opened.Add(id);
        CloseStrangers();
    }

    /// <summary>While a cover is on its way, nobody knows yet which one it is.</summary>
    private void CloseStrangers()
    {
        if (_isSwitching) return;
        foreach (var id in _opened.Where(id => id != _cover)) _browser?.Tools.Post("Target.closeTarget", new { targetId = id });
        _opened.Clear();
    }

    private void HearWindow(string address, bool byPlayer)
    {
        if (byPlayer) WindowRequested?.Invoke(address);
    }

    private void HearDialog(string kind, string message, string? session)
    {
        // Questions are answered with no; only leaving is always allowed.
        Post("Page.handleJavaScriptDialog", new { accept = kind is "alert" or "beforeunload" }, session);
        if (kind == "alert") DialogShown?.Invoke(message);
    }
}
