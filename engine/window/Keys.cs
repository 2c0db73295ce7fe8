/*
 * Turns a keycode of the window library into the engine's Key by one lookup in a table. The
 * initializer lists single keys; the static constructor, which runs after it and before the first
 * lookup, adds the runs and, on macOS, the Command keys.
 */
using SDL;

namespace Engine;

/// <summary>From the window library's keys to ours.</summary>
internal static class Keys
{
    private static readonly Dictionary<SDL_Keycode, Key> Known = new()
    {
        [SDL_Keycode.SDLK_LEFT] = Key.Left, [SDL_Keycode.SDLK_RIGHT] = Key.Right, [SDL_Keycode.SDLK_UP] = Key.Up, [SDL_Keycode.SDLK_DOWN] = Key.Down,
        [SDL_Keycode.SDLK_HOME] = Key.Home, [SDL_Keycode.SDLK_END] = Key.End, [SDL_Keycode.SDLK_PAGEUP] = Key.PageUp, [SDL_Keycode.SDLK_PAGEDOWN] = Key.PageDown,
        [SDL_Keycode.SDLK_RETURN] = Key.Return, [SDL_Keycode.SDLK_KP_ENTER] = Key.KeypadEnter, [SDL_Keycode.SDLK_TAB] = Key.Tab, [SDL_Keycode.SDLK_ESCAPE] = Key.Escape,
        [SDL_Keycode.SDLK_SPACE] = Key.Space, [SDL_Keycode.SDLK_BACKSPACE] = Key.Backspace, [SDL_Keycode.SDLK_DELETE] = Key.Delete, [SDL_Keycode.SDLK_INSERT] = Key.Insert,
        [SDL_Keycode.SDLK_LSHIFT] = Key.Shift, [SDL_Keycode.SDLK_RSHIFT] = Key.Shift, [SDL_Keycode.SDLK_LALT] = Key.Alt, [SDL_Keycode.SDLK_RALT] = Key.Alt,
        [SDL_Keycode.SDLK_LCTRL] = Key.Control, [SDL_Keycode.SDLK_RCTRL] = Key.Control,
    };

    static Keys()
    {
        // These loops count both enums up in step, so letters, digits and function keys must each
        // lie in Key without gaps: i = 2 pairs SDLK_C with Key.A + 2.
        for (int i = 0; i < 26; i++) Known[(SDL_Keycode)((int)SDL_Keycode.SDLK_A + i)] = Key.A + i;
        for (int i = 0; i < 10; i++) Known[(SDL_Keycode)((int)SDL_Keycode.SDLK_0 + i)] = Key.D0 + i;
        for (int i = 0; i < 12; i++) Known[(SDL_Keycode)((int)SDL_Keycode.SDLK_F1 + i)] = Key.F1 + i;
        // Shortcuts with Control elsewhere are made with Command there.
        if (OperatingSystem.IsMacOS()) Known[SDL_Keycode.SDLK_LGUI] = Known[SDL_Keycode.SDLK_RGUI] = Key.Control;
    }

    /// <summary>
    /// A key missing from the table gives Key's default value, not an exception.
    /// </summary>
    public static Key Translate(SDL_Keycode key) => Known.GetValueOrDefault(key);
}
