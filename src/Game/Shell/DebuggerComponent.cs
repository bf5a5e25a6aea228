/*
 * Shows testers live figures and the latest log lines in a window over the game. Log lines are
 * gathered from start to shutdown, whether the window is open or not, while frames are counted
 * only when it is open. OnUpdate toggles the window, adds up the frame times and calls Refresh
 * about every half second, which writes the texts and starts the counts anew. The queue of lines
 * is shared with the threads that log, so it is touched only under its lock.
 */
namespace Vantry.Game;

/// <summary>A window for testers with the frame rate, the memory and the log. F1 shows and hides it.</summary>
public sealed class DebuggerComponent : FrameworkComponent
{
    private const int c_Lines = 22;
    private const int c_LineLength = 110;
    private const int c_Megabyte = 1 << 20;
    private const float c_RefreshSeconds = 0.5f;

    private readonly Queue<string> m_Lines = [];
    private DebuggerWindow? m_Window;
    private float m_Seconds;
    private float m_Longest;
    private int m_Frames;

    public override FrameStep Step => FrameStep.Late;

    public bool ActiveWindow
    {
        get => m_Window != null;
        set
        {
            // Without this check, setting true twice would replace the open window with a new one.
            if (value == ActiveWindow)
            {
                return;
            }

            m_Window?.Destroy();
            m_Window = value ? Roots.UI.Add(new DebuggerWindow().StretchedOverWindow()) : null;
            if (PackageConfigurationManager.Instance.GetIsOpenTestView())
            {
                m_Window?.Add(new TestView().AtAnchor(0.5f, 0, 0, 170).Sized(680, 150));
            }

            Refresh();
        }
    }

    protected override void OnStart() => Log.Written += Listen;

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        // F1 works only once the account service exists and IsOpenGM is set. HasInstance is asked
        // first, so that Instance isn't read too early.
        if (
            Input.Keys.Count > 0
            && Input.Keys.Any(static key => key.Key == Key.F1)
            && AccountCtrl.HasInstance
            && AccountCtrl.Instance.IsOpenGM
        )
        {
            ActiveWindow = !ActiveWindow;
        }

        if (m_Window == null)
        {
            return;
        }

        m_Seconds += realElapseSeconds;
        m_Longest = MathF.Max(m_Longest, realElapseSeconds);
        m_Frames++;
        if (m_Seconds >= c_RefreshSeconds)
        {
            Refresh();
        }
    }

    protected override void OnShutdown() => Log.Written -= Listen;

    // Any thread may write to the log.
    private void Listen(LogLevel level, string line)
    {
        lock (m_Lines)
        {
            // The line is cut to 110 characters before the level is put in front, so an entry can
            // be a little longer. Line breaks become spaces, so that an entry brings no breaks of
            // its own.
            m_Lines.Enqueue($"{level}: {(line.Length > c_LineLength ? line[..c_LineLength] : line).ReplaceLineEndings(" ")}");
            if (m_Lines.Count > c_Lines)
            {
                m_Lines.Dequeue();
            }
        }
    }

    private void Refresh()
    {
        if (m_Window is not { } window)
        {
            return;
        }

        // Moved to the top, because other forms may have opened since.
        window.SetParent(Roots.UI, keepWorldPose: false);
        // 30 frames in 0.5 seconds give 30 / 0.5 = 60 fps. The floor of 0.001 avoids a division by
        // zero when the window opens before any time was counted.
        window.Figures.Value = string.Create(
            CultureInfo.InvariantCulture,
            $"{m_Frames / MathF.Max(0.001f, m_Seconds):0} fps, longest frame {m_Longest * 1000:0} ms\n"
                + $"{GC.GetTotalMemory(false) / c_Megabyte} MB managed, {Environment.WorkingSet / c_Megabyte} MB in all\n"
                + $"{GameEntry.Entity.All.Count} entities, {(GameEntry.WebSocket.IsConnected ? "connected" : "not connected")}"
        );
        // Join walks the queue, and a line added by another thread meanwhile would break the
        // enumeration.
        lock (m_Lines)
        {
            window.Lines.Value = string.Join('\n', m_Lines);
        }

        m_Seconds = 0;
        m_Longest = 0;
        m_Frames = 0;
    }

    /// <summary>Taps on the window reach the game below, unless they are on a control for testers.</summary>
    private sealed class DebuggerWindow : UINode
    {
        public DebuggerWindow()
            : base("Debugger")
        {
            Add(
                new Surface(
                    "Veil",
                    static (canvas, rect, _) => canvas.DrawRoundRect(rect, 20, 20, Pen.Fill(Theme.Plum.Fade(0.72f)))
                ).Stretched(12, 420, 12, 150)
            );
            Figures = Add(
                new Text { Style = new TextStyle(24, SKColors.White) { Wraps = true } }
                    .AtAnchor(0, 1, 34, -170)
                    .Sized(680, 100)
            );
            Lines = Add(
                new Text { Style = new TextStyle(17, Theme.Cream) { Wraps = true } }
                    .AtAnchor(0, 1, 34, -280)
                    .Sized(690, 600)
            );
        }

        public Text Figures { get; }
        public Text Lines { get; }
    }
}
