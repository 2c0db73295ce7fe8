using Newtonsoft.Json.Linq;

namespace Source.Core.Network.Socket;

/// <summary>Understands one kind of pushed message.</summary>
public interface IMessageParser
{
    void ParseMessage(JObject data);
}
