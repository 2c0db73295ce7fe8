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
    /// <param name="title">Of the window.</param>
    /// <param name="endings">Of the files that can be chosen, such as "png;jpg".</param>
    public static Task<string?> PickAsync(string title, string endings) => Choose?.Invoke() ?? AskSystem(title, endings);

    private static unsafe Task<string?> AskSystem(string title, string endings)
    {
        var answer = new TaskCompletionSource<string?>(TaskCreationOptions.RunContinuationsAsynchronously);
        var properties = SDL_CreateProperties();
        SDL_SetStringProperty(properties, SDL_PROP_FILE_DIALOG_TITLE_STRING, title);
        SDL_SetPointerProperty(properties, SDL_PROP_FILE_DIALOG_WINDOW_POINTER, (nint)Window.Handle);
        // The system reads it until the player has chosen.
        var filter = (SDL_DialogFileFilter*)NativeMemory.Alloc((nuint)sizeof(SDL_DialogFileFilter));
        filter->name = (byte*)Marshal.StringToCoTaskMemUTF8(title);
        filter->pattern = (byte*)Marshal.StringToCoTaskMemUTF8(endings);
        SDL_SetPointerProperty(properties, SDL_PROP_FILE_DIALOG_FILTERS_POINTER, (nint)filter);
        SDL_SetNumberProperty(properties, SDL_PROP_FILE_DIALOG_NFILTERS_NUMBER, 1);
        SDL_ShowFileDialogWithProperties(SDL_FileDialogType.SDL_FILEDIALOG_OPENFILE, &OnChosen, GCHandle.ToIntPtr(GCHandle.Alloc(answer)), properties);
        SDL_DestroyProperties(properties);
        return FreeAfterwards(answer.Task, (nint)filter);
    }

    private static async Task<string?> FreeAfterwards(Task<string?> answer, nint filter)
    {
        try
        {
            return await answer;
        }
        finally
        {
            Free(filter);
        }
    }

    private static unsafe void Free(nint filter)
    {
        var both = (SDL_DialogFileFilter*)filter;
        Marshal.FreeCoTaskMem((nint)both->name);
        Marshal.FreeCoTaskMem((nint)both->pattern);
        NativeMemory.Free(both);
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
