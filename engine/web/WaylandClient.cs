/*
 * Answers the requests of one Wayland client so that a browser can open a full-screen window whose
 * pictures reach the WaylandDisplay. Run waits for bytes on its own thread, then holds
 * display.Gate while Handle works through the messages against _things, the table of live object
 * ids. Attach, frame and commit build up a Surface: Commit hands its picture on, and
 * AllowNextPicture later answers the frame callbacks, which sets the browser's pace. The display
 * calls AllowNextPicture and Configure too, from other threads, so both need the Gate held. When
 * the connection ends, Run itself gives back the shared memory.
 */
using System.Net.Sockets;

namespace Engine;

/// <summary>One program on the <see cref="WaylandDisplay"/>, with the part of the protocol that a browser needs to show its window.</summary>
internal sealed unsafe class WaylandClient(WaylandDisplay display, Socket connection)
{
    private enum Kind
    {
        Display, Registry, Callback, Compositor, Region, Memory, MemoryPool, Buffer, Surface, Subcompositor,
        Subsurface, Output, Shell, Positioner, ShellSurface, Window, Popup,
    }

    private sealed class Picture(uint id, WaylandMemory memory, int offset, int width, int height, int bytesPerRow)
    {
        public readonly uint Id = id;
        public readonly WaylandMemory Memory = memory;
        public readonly int Width = width, Height = height, BytesPerRow = bytesPerRow;
        public byte* Pixels => Memory.At(offset, BytesPerRow, Height);
    }

    private sealed class Surface
    {
        public Picture? Attached;

        /// <summary>Who wants to hear when the next picture is due: asked for since the last commit, and before it.</summary>
        public readonly List<uint> Asking = [], Waiting = [];
        public uint ShellSurface, Window, Parent;
        public bool IsConfigured;
    }

    /// <summary>
    /// The index in this table is the number announced by get_registry, and bind sends it back, so
    /// both rely on the same order.
    /// </summary>
    private static readonly (string Name, uint Version, Kind Kind)[] Offers =
    [
        ("wl_compositor", 4, Kind.Compositor), ("wl_subcompositor", 1, Kind.Subcompositor), ("wl_shm", 1, Kind.Memory),
        ("wl_output", 2, Kind.Output), ("xdg_wm_base", 2, Kind.Shell),
    ];

    /// <summary>
    /// In Wayland the client picks ids below FirstServerId, and the server those from there up.
    /// </summary>
    private const uint DisplayId = 1, FirstServerId = 0xff000000;
    private const uint FullScreen = 2, Activated = 4;

    private readonly WaylandSocket _socket = new(connection);
    /// <summary>
    /// The thing is null for kinds that keep no state. For a ShellSurface it is the boxed id of its
    /// surface, so Find returns null there.
    /// </summary>
    private readonly Dictionary<uint, (Kind Kind, object? Thing)> _things = new() { [DisplayId] = (Kind.Display, null) };
    private readonly List<Surface> _due = [];
    private uint _serial, _windowSurface;

    public void Run()
    {
        // The wait is outside the Gate, or an idle browser would block the main thread. Answers
        // gather while the batch is handled and leave in one Send.
        while (_socket.Receive())
            lock (display.Gate)
            {
                while (_socket.TryRead(out uint target, out int request, out var words)) Handle(target, request, words);
                if (display.IsHurried) AllowNextPicture();
                _socket.Send();
            }
        // Leaving the display first keeps it from calling a client whose socket is gone. The pool
        // and each picture hold one share of the memory, so each still listed gives up its own.
        lock (display.Gate)
        {
            display.Leave(this);
            foreach (var (_, thing) in _things.Values)
                if (thing is WaylandMemory memory) memory.Leave();
                else if (thing is Picture picture) picture.Memory.Leave();
            _things.Clear();
            _socket.Free();
        }
    }

    public void Close() => _socket.Close();

    /// <summary>The page draws its next picture only now, so it never draws more often than the client.</summary>
    public void AllowNextPicture()
    {
        // Surfaces are gathered first because Answer removes callbacks from _things, which is
        // being walked here.
        foreach (var (_, thing) in _things.Values)
            if (thing is Surface { Waiting.Count: > 0 } surface) _due.Add(surface);
        foreach (var surface in _due)
        {
            foreach (uint callback in surface.Waiting) Answer(callback);
            surface.Waiting.Clear();
        }
        if (_due.Count > 0) _socket.Send();
        _due.Clear();
    }

    /// <summary>Tells the window its size.</summary>
    public void Configure()
    {
        // Without a window, or once its surface is destroyed, there is nobody to tell.
        if (Find<Surface>(_windowSurface) is not { Window: not 0 } surface) return;
        // The 8 is the length in bytes of the two states after it. The shell surface's event must
        // come second: it closes the group, and its serial names it.
        _socket.Say(surface.Window, 0, (uint)display.Width, (uint)display.Height, 8, FullScreen, Activated);
        _socket.Say(surface.ShellSurface, 0, ++_serial);
        _socket.Send();
    }

    private T? Find<T>(uint id) where T : class => _things.TryGetValue(id, out var found) ? found.Thing as T : null;

    private void Answer(uint callback)
    {
        _socket.Say(callback, 0, (uint)Environment.TickCount64);
        Forget(callback);
    }

    private void Forget(uint id)
    {
        _things.Remove(id);
        // Tells the browser that its id is free, so it may use the same number for a new object.
        if (id < FirstServerId) _socket.Say(DisplayId, 1, id);
    }

    // The numbers are those of the protocol's requests.
    private void Handle(uint id, int request, ReadOnlySpan<uint> words)
    {
        // Requests to an unknown id are dropped, and so are those that no case below names.
        if (!_things.TryGetValue(id, out var target)) return;
        switch (target.Kind, request)
        {
            case (Kind.Display, 0): // sync
                // Requests are handled in order, so by now the earlier ones are done and the
                // answer can go out at once.
                _things[words[0]] = (Kind.Callback, null);
                Answer(words[0]);
                break;
            case (Kind.Display, 1): // get_registry
                _things[words[0]] = (Kind.Registry, null);
                for (int i = 0; i < Offers.Length; i++) _socket.Begin(words[0], 0).Add((uint)i).Add(Offers[i].Name).Add(Offers[i].Version).End();
                break;
            case (Kind.Registry, 0): // bind: number, name, version, id
                // The name is a text of varying length, so version and id are counted from the
                // end.
                Bind((int)words[0], words[^1], words[^2]);
                break;
            case (Kind.Compositor, 0): // create_surface
                _things[words[0]] = (Kind.Surface, new Surface());
                break;
            case (Kind.Compositor, 1): // create_region
                _things[words[0]] = (Kind.Region, null);
                break;
            case (Kind.Memory, 0): // create_pool
                // The file came beside the bytes, not in the words. Without one no pool is made,
                // and later requests to its id are dropped.
                if (_socket.TryTakeFile(out int file)) _things[words[0]] = (Kind.MemoryPool, new WaylandMemory(file, (nint)words[1]));
                break;
            case (Kind.MemoryPool, 0): // create_buffer
                var memory = (WaylandMemory)target.Thing!;
                // A picture may outlive its pool. With two pictures the memory has three users;
                // destroying the pool leaves two, and the last picture to go unmaps it.
                memory.Join();
                _things[words[0]] = (Kind.Buffer, new Picture(words[0], memory, (int)words[1], (int)words[2], (int)words[3], (int)words[4]));
                break;
            case (Kind.MemoryPool, 1): // destroy
                ((WaylandMemory)target.Thing!).Leave();
                Forget(id);
                break;
            case (Kind.MemoryPool, 2): // resize
                ((WaylandMemory)target.Thing!).Resize((nint)words[0]);
                break;
            case (Kind.Buffer, 0): // destroy
                ((Picture)target.Thing!).Memory.Leave();
                Forget(id);
                break;
            // Id 0 finds nothing, so attaching it clears the picture and the next commit shows
            // none.
            case (Kind.Surface, 1): // attach
                ((Surface)target.Thing!).Attached = Find<Picture>(words[0]);
                break;
            case (Kind.Surface, 3): // frame
                // The callback only counts from the next commit on, so it is kept in Asking until
                // then.
                _things[words[0]] = (Kind.Callback, null);
                ((Surface)target.Thing!).Asking.Add(words[0]);
                break;
            case (Kind.Surface, 6): // commit
                Commit(id, (Surface)target.Thing!);
                break;
            case (Kind.Subcompositor, 1): // get_subsurface: id, surface, parent
                // The parent is noted on the surface itself, because Commit looks for it there.
                if (Find<Surface>(words[1]) is { } part) part.Parent = words[2];
                _things[words[0]] = (Kind.Subsurface, null);
                break;
            case (Kind.Shell, 1): // create_positioner
                _things[words[0]] = (Kind.Positioner, null);
                break;
            case (Kind.Shell, 2): // get_xdg_surface: id, surface
                if (Find<Surface>(words[1]) is { } shown) shown.ShellSurface = words[0];
                _things[words[0]] = (Kind.ShellSurface, words[1]);
                break;
            case (Kind.ShellSurface, 1): // get_toplevel
                // The shell surface leads back to the surface that becomes the window; Commit and
                // Configure find the page by this id.
                _windowSurface = (uint)target.Thing!;
                if (Find<Surface>(_windowSurface) is { } window) window.Window = words[0];
                _things[words[0]] = (Kind.Window, null);
                break;
            case (Kind.ShellSurface, 2): // get_popup: menus of the browser itself; they are never seen
                _things[words[0]] = (Kind.Popup, null);
                // The popup gets a made-up place and size and the closing event, so the browser
                // does not wait for them.
                _socket.Say(words[0], 0, 0, 0, 10, 10);
                _socket.Say(id, 0, ++_serial);
                break;
            case (Kind.Window, >= 9 and <= 12): // maximise, full screen and back
                // Whatever state is asked for, the answer is the same full-screen size.
                Configure();
                break;
            case (Kind.Surface or Kind.Region or Kind.Subcompositor or Kind.Subsurface
                or Kind.Shell or Kind.Positioner or Kind.ShellSurface or Kind.Window or Kind.Popup, 0): // destroy
                Forget(id);
                break;
        }
    }

    private void Bind(int number, uint id, uint version)
    {
        if (number >= Offers.Length) return;
        var kind = Offers[number].Kind;
        _things[id] = (kind, null);
        if (kind == Kind.Memory)
        {
            // Colours with and without opacity.
            _socket.Say(id, 0, 0);
            _socket.Say(id, 0, 1);
        }
        if (kind != Kind.Output) return;
        // Describes a made-up screen: position, size in millimetres, subpixels, maker, model and
        // transform.
        _socket.Begin(id, 0).Add(0).Add(0).Add(300).Add(200).Add(0).Add("client").Add("page").Add(0).End();
        // The 3 marks the mode as both current and preferred; 60000 is in thousandths of a hertz,
        // so 60 Hz.
        _socket.Say(id, 1, 3, (uint)display.Width, (uint)display.Height, 60000);
        if (version < 2) return;
        // Scale and the closing "done" exist only from version 2 on. Scale 1 makes one unit of the
        // window one pixel.
        _socket.Say(id, 3, 1);
        _socket.Say(id, 2);
    }

    private void Commit(uint id, Surface surface)
    {
        // Callbacks asked for before this commit now wait for AllowNextPicture. Those of an
        // earlier commit that are still unanswered stay in the list.
        surface.Waiting.AddRange(surface.Asking);
        surface.Asking.Clear();
        // The browser's first commit of a window asks for its size, and it draws only after the
        // answer. The flag keeps later commits from sending it again.
        if (surface.Window != 0 && !surface.IsConfigured)
        {
            surface.IsConfigured = true;
            Configure();
        }
        if (surface.Attached is not { } picture) return;
        // Cleared so that a later commit without a new attach neither shows nor releases this
        // picture twice.
        surface.Attached = null;
        // The page is drawn on the window or on a part that covers it; the small ones are cursors and menus.
        bool isPage = id == _windowSurface || surface.Parent == _windowSurface && picture.Width * picture.Height >= display.Width * display.Height / 2;
        // Pixels is null when the picture would reach beyond its memory, or when that is already
        // unmapped; then nothing is shown, but the picture is still released below.
        if (isPage && picture.Width > 1 && picture.Pixels is not null and var pixels) display.Show(pixels, picture.Width, picture.Height, picture.BytesPerRow);
        // It was copied, so the browser may draw there again.
        _socket.Say(picture.Id, 0);
    }
}
