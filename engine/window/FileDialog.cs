using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>The system's own window in which the player chooses a file.</summary>
public static class FileDialog
{
    /// <summary>Tests choose for the player.</summary>
    internal static Func<Task<string?>>? Choose { get; set; }

    /// <summary>The path of the chosen file, or none. An exception tells that this system cannot ask.</summary>
    public static Task<string?> PickAsync() => Choose?.Invoke() ?? AskSystem();

    private static unsafe Task<string?> AskSystem()
    {
        var answer = new TaskCompletionSource<string?>(TaskCreationOptions.RunContinuationsAsynchronously);
        SDL_ShowOpenFileDialog(&OnChosen, GCHandle.ToIntPtr(GCHandle.Alloc(answer)), Window.Handle, null, 0, (byte*)null, false);
        return answer.Task;
    }

    /// <summary>May come from any thread. No list at all is a failure; an empty one, or one with an empty name, a player who changed his mind.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static unsafe void OnChosen(nint asked, byte** files, int filter)
    {
        var handle = GCHandle.FromIntPtr(asked);
        var answer = (TaskCompletionSource<string?>)handle.Target!;
        handle.Free();
        if (files == null) answer.SetException(new IOException(SDL_GetError() ?? "There is no file dialog."));
        else answer.SetResult(Marshal.PtrToStringUTF8((nint)files[0]) is { Length: > 0 } path ? path : null);
    }
}
