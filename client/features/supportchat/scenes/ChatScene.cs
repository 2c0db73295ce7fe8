using Source.Features.SupportChat.Network;

namespace Source.Features.SupportChat.Scenes;

/// <summary>A conversation with the support. Answers appear while the player looks.</summary>
public sealed class ChatScene : SceneController
{
    private const double SecondsBetweenLooks = 2;

    public ChatBubble? mine, theirs;
    public SceneObject? rows;
    public ScrollView? view;
    public TextField? field;

    private ChatMessage[] _shown = [];
    private ChatBubble? _thinking;
    private bool _isWriting;

    public override void Initialize(SceneParameter parameter)
    {
        field!.TakeFocus();
        this.DelayAction(Look, SecondsBetweenLooks, loops: -1, instant: true);
    }

    private async void Look()
    {
        if (await new ReadRequest().RequestAsync() is { } answer) Show(answer.Messages);
    }

    private void Show(ChatMessage[] messages)
    {
        if (!this.IsAlive() || messages.Length < _shown.Length || messages.SequenceEqual(_shown)) return;
        _thinking?.SceneObject.Destroy();
        _thinking = null;
        // A long conversation loses its oldest words.
        if (!messages.Take(_shown.Length).SequenceEqual(_shown))
        {
            rows!.DestroyChildren();
            _shown = [];
        }
        foreach (var message in messages[_shown.Length..]) (message.Slug == null ? mine : theirs)!.Copy(rows).Show(message);
        _shown = messages;
        // Whoever has asked sees that somebody is at it.
        if (messages is [.., { Slug: null }])
        {
            _thinking = theirs!.Copy(rows);
            _thinking.label!.Value = "…";
        }
        // The newest one is read first; its height is known when it has been laid out.
        this.DelayActionByFrame(() =>
        {
            if (rows!.Box.Size.Y > view!.SceneObject.Box.Rect.Height) view.NormalizedPosition = System.Numerics.Vector2.Zero;
        });
    }

    public async void Send()
    {
        if (_isWriting || field!.Value.Trim() is not { Length: > 0 } text) return;
        _isWriting = true;
        var answer = await new WriteRequest(text).RequestAsync();
        _isWriting = false;
        if (answer == null || !this.IsAlive()) return;
        field.Value = "";
        Show(answer.Messages);
    }
}

/// <summary>What one of the two has said.</summary>
public sealed class ChatBubble : Component
{
    public SkinableText? label;

    public void Show(ChatMessage message)
    {
        if (message.Slug != null) label!.Value = App.Instance.Localization.GetTranslatedText(message.Slug);
        else label!.Value = (message.Text ?? "").AsTyped();
    }
}
