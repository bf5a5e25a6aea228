using SDL;
using static SDL.SDL3;

namespace Vantry.Engine;

/// <summary>Keeps a window, with its title bar, in the room that the screen has for it.</summary>
internal sealed unsafe class WindowFit(SDL_Window* window)
{
    public const int MinWidth = 270;
    public const int MinHeight = 480;

    private const SDL_WindowFlags c_FittedFlags =
        SDL_WindowFlags.SDL_WINDOW_MAXIMIZED
        | SDL_WindowFlags.SDL_WINDOW_FULLSCREEN
        | SDL_WindowFlags.SDL_WINDOW_MINIMIZED
        | SDL_WindowFlags.SDL_WINDOW_HIDDEN;

    private bool m_IsScreenChanged;

    // The size that the window had before it was cut, and the one since.
    private (int Width, int Height) m_Uncut;
    private (int Width, int Height) m_Cut;

    /// <summary>The size of a window of 9:16 that is as high as the screen allows.</summary>
    public static (int Width, int Height) BestSize()
    {
        const int frame = 40;
        SDL_Rect room;
        return SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &room) ? SizeIn(room.w, room.h - frame) : (720, 1280);
    }

    /// <summary>
    /// Gives a new window its best size. The system centres what is inside the frame, so the title bar of a window as high as the screen would lie above its
    /// edge.
    /// </summary>
    public void FitNew()
    {
        if (TryGetRoom(out var room, out bool hasTitle) && hasTitle)
        {
            var (width, height) = SizeIn(room.w, room.h);
            SDL_SetWindowSize(window, width, height);
            SDL_SetWindowPosition(window, room.x + (room.w - width) / 2, room.y + (room.h - height) / 2);
        }
    }

    public void Read(SDL_EventType type) =>
        m_IsScreenChanged |=
            type
                is SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED
                    or SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED
                    or (>= SDL_EventType.SDL_EVENT_DISPLAY_FIRST and <= SDL_EventType.SDL_EVENT_DISPLAY_LAST);

    /// <summary>
    /// Cuts what has become too large, since a monitor was unplugged or the player has dragged the window to a smaller one; otherwise its lower half, with the
    /// game's buttons, would be out of reach. The player's own size stays if there is room for it, and comes back when there is again.
    /// </summary>
    public void FitChangedScreen()
    {
        if (!m_IsScreenChanged || (SDL_GetWindowFlags(window) & c_FittedFlags) != 0 || SDL_GetGlobalMouseState(null, null) != 0)
        {
            return;
        }

        m_IsScreenChanged = false;
        int x;
        int y;
        int width;
        int height;
        if (TryGetRoom(out var room, out _) && SDL_GetWindowSize(window, &width, &height) && SDL_GetWindowPosition(window, &x, &y))
        {
            var fitting = FitSize((width, height), room.w, room.h);
            if (fitting != (width, height))
            {
                SDL_SetWindowSize(window, fitting.Width, fitting.Height);
                SDL_SetWindowPosition(window, PlaceIn(room.x, room.w, x, fitting.Width), PlaceIn(room.y, room.h, y, fitting.Height));
            }
        }
    }

    /// <summary>The size that the window should have in this room. One that was cut before, and not changed since, grows again.</summary>
    internal (int Width, int Height) FitSize((int Width, int Height) size, int roomWidth, int roomHeight)
    {
        m_Uncut = size == m_Cut ? m_Uncut : size;
        m_Cut = (Math.Min(m_Uncut.Width, roomWidth), Math.Min(m_Uncut.Height, roomHeight));
        return m_Cut;
    }

    private static (int Width, int Height) SizeIn(int width, int height)
    {
        height = Math.Max(MinHeight, Math.Min(height, width * 16 / 9));
        return (height * 9 / 16, height);
    }

    private static int PlaceIn(int start, int room, int place, int size) => Math.Max(start, Math.Min(place, start + room - size));

    /// <summary>Finds the part of the screen that the window may fill, without its frame.</summary>
    private bool TryGetRoom(out SDL_Rect room, out bool hasTitle)
    {
        int top = 0;
        int left = 0;
        int bottom = 0;
        int right = 0;
        // Where nobody knows the frame, there is none.
        SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
        hasTitle = top > 0;
        SDL_Rect usable;
        bool isKnown = SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(window), &usable);
        room = new SDL_Rect
        {
            x = usable.x + left,
            y = usable.y + top,
            w = usable.w - left - right,
            h = usable.h - top - bottom,
        };
        return isKnown;
    }
}
