using System.Net.Sockets;

namespace Engine;

/// <summary>
/// A tiny display inside the client with room for one window: the browser's. It gets each picture as shared memory, without any coding
/// in between. There is no pointer and no keyboard on it; those reach the page as commands.
/// </summary>
internal sealed unsafe class WaylandDisplay : IPictureSource
{
    private readonly Socket _door;
    private readonly List<WaylandClient> _clients = [];
    private readonly NewestPicture _picture = new();
    private Haste _haste;

    /// <param name="address">Path of the socket to open.</param>
    public WaylandDisplay(string address, int width, int height)
    {
        (Width, Height) = (width, height);
        _door = new Socket(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
        _door.Bind(new UnixDomainSocketEndPoint(address));
        _door.Listen();
        new Thread(Welcome) { IsBackground = true, Name = "page display" }.Start();
    }

    /// <summary>All clients and the main thread take turns.</summary>
    internal Lock Gate { get; } = new();
    internal int Width { get; private set; }
    internal int Height { get; private set; }
    internal bool IsHurried => _haste.IsOn;

    /// <summary>The browser reached the display and draws.</summary>
    public bool HasPicture { get; private set; }

    private void Welcome()
    {
        try
        {
            while (true)
            {
                var client = new WaylandClient(this, _door.Accept());
                lock (Gate) _clients.Add(client);
                new Thread(client.Run) { IsBackground = true, Name = "page pictures" }.Start();
            }
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
        }
    }

    internal void Leave(WaylandClient client) => _clients.Remove(client);

    internal void Show(byte* pixels, int width, int height, int bytesPerRow)
    {
        _picture.Put(pixels, width, height, bytesPerRow);
        HasPicture = true;
    }

    public void Resize(int width, int height)
    {
        lock (Gate)
        {
            (Width, Height) = (width, height);
            foreach (var client in _clients) client.Configure();
        }
    }

    public bool TryTake(out Texture? picture)
    {
        bool isNew = _picture.TryTake(out picture);
        AllowNextPicture();
        return isNew;
    }

    public void Hurry()
    {
        _haste.Begin();
        AllowNextPicture();
    }

    public void Skip() => AllowNextPicture();

    private void AllowNextPicture()
    {
        lock (Gate)
            foreach (var client in _clients) client.AllowNextPicture();
    }

    public void Dispose()
    {
        _door.Dispose();
        lock (Gate)
            foreach (var client in _clients) client.Close();
        _picture.Dispose();
    }
}
