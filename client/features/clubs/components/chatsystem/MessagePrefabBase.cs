using Source.Core.L10n;
using Source.Core.Network.Socket;

namespace Source.Features.Clubs.Components.ChatSystem;

/// <summary>One message of the chat. It is drawn anew whenever it gets another value.</summary>
public abstract class MessagePrefabBase : Component
{
    private Message _message;

    public Message MessageData
    {
        get => _message;
        set
        {
            _message = value;
            SetAppearance(value);
        }
    }

    protected string SystemMessageTranslationSlug => "clubs.chat_system_message_" + MessageData.Slug;
    protected static Feature Clubs => Feature.Instance;

    /// <summary>Whether it is new changes nothing about its looks.</summary>
    public void Show(Message message)
    {
        message.isNew = false;
        if (message != _message) MessageData = message;
    }

    protected abstract void SetAppearance(Message message);

    /// <summary>Names the author in a text, as soon as his name is known.</summary>
    protected void ReplaceUsername(LocalizedText? text, TextReplacement? replacements = null)
    {
        if (text == null) return;
        replacements ??= new TextReplacement();
        if (MessageData.userId is not { } author)
        {
            Name(Feature.SomeoneString);
            return;
        }
        AvatarDataCache.Load([author], found =>
        {
            if (text.IsAlive()) Name(found.GetValueOrDefault(author)?.Name ?? Feature.SomeoneString);
        });

        void Name(string name)
        {
            replacements.AddOrReplace("username", name.AsTyped());
            text.SetReplacements(replacements);
        }
    }

    protected int ReadNumber(string name) => MessageData.ReplaceData?.Read<int>(name) ?? 0;
    protected string ReadText(string name) => MessageData.ReplaceData?.ReadText(name) ?? "";
}
