using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using User;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>
/// Plays the game like a person: finds things by their name or text, taps, drags, types and waits. With a window, time passes normally. Without one it
/// runs faster, for client and server alike, except while an answer is awaited.
/// </summary>
public sealed class Hand(GameLoop loop, GameWindow? window = null)
{
    private const float c_FrameSeconds = 1 / 60f;
    private const string c_TilePrefix = "tile ";
    private const int c_MaxWaitingFrames = 300;
    private const int c_FramesPerScroll = 12;
    private const int c_MaxLooks = 40;
    private const float c_LookSeconds = 0.25f;
    private const int c_LastLines = 12;
    private const int c_MinFrames = 600;
    private const float c_MinOpacity = 0.5f;
    private const double c_MinFrameSeconds = c_FrameSeconds / 16;
    private const double c_MaxPauseSeconds = 0.5;
    private const double c_MaxAnswerSeconds = 20;
    private const double c_MaxSilenceSeconds = 1;

    // Around the middle of a tile and above it, the nearest first.
    private static readonly Vector2[] s_TouchOffsets =
    [
        .. Enumerable
            .Range(0, 15)
            .SelectMany(static row => Enumerable.Range(-6, 13).Select(column => new Vector2(column, row) * 0.3f))
            .OrderBy(static part => part.Length()),
    ];

    private static readonly Vector2[] s_SurroundingOffsets = [new(-0.3f, 0), new(0.3f, 0), new(0, -0.3f), new(0, 0.3f)];

    // The end of the log tells why something doesn't come.
    private static readonly ConcurrentQueue<string> s_Log = [];

    private long m_LastFrame = Stopwatch.GetTimestamp();
    private long m_Asked;
    private bool m_IsAwaiting;
    private bool m_HasSent;
    private Request? m_Question;
    private WebSocketComponent? m_Socket;
    private string m_Reached = "nothing";

    static Hand() =>
        Log.Written += static (_, line) =>
        {
            s_Log.Enqueue(line);
            if (s_Log.Count > c_LastLines)
            {
                s_Log.TryDequeue(out string? _);
            }
        };

    /// <summary>Whether the server's answers are being held back, so that nothing waits for them.</summary>
    public static bool IsAnswerWithheld { get; set; }

    /// <summary>Whether the server's answers come late on purpose, so that the game goes on meanwhile.</summary>
    public static bool IsAnswerDelayed { get; set; }

    /// <summary>The longest time to wait for something, in real seconds.</summary>
    public float TimeoutSeconds { get; set; } = 120;

    /// <summary>Whether forms fit themselves in each frame, as they do in a window. Otherwise they wait for a touch or a picture.</summary>
    public bool IsLayoutContinuous { get; set; }

    private bool IsAsking => m_Question is { IsAlive: true };

    /// <summary>Continues with a new game loop, after the program was restarted.</summary>
    public void UseLoop(GameLoop next) => loop = next;

    public void RunFrame()
    {
        if (!(window?.Step(loop) ?? loop.Step(c_FrameSeconds)))
        {
            throw new InvalidOperationException("The program has ended.");
        }

        if (IsLayoutContinuous)
        {
            LayoutBox.Refresh(Roots.UI);
        }

        // A page of the gallery has neither files nor a server to wait for.
        if (window == null && GameEntry.Template != null)
        {
            PaceFrame();
        }
    }

    /// <summary>Lets time pass in the game. Afterwards everything has arrived that the server had to say at the beginning.</summary>
    public void Wait(float seconds)
    {
        AskServer();
        var question = m_Question;
        for (
            float time = 0;
            time < seconds || question is { IsAlive: true } && time < seconds + c_MaxSilenceSeconds;
            time += c_FrameSeconds
        )
        {
            RunFrame();
        }
    }

    /// <summary>Neither the game nor its server notices how long this takes.</summary>
    public void PauseClockDuring(Action until)
    {
        long start = Stopwatch.GetTimestamp();
        WallClock.Stop();
        until();
        WallClock.Resume();
        m_LastFrame += Stopwatch.GetTimestamp() - start;
    }

    public void WaitFor(string what, Func<bool> condition)
    {
        long start = Stopwatch.GetTimestamp();
        for (int frame = 0; !condition(); frame++)
        {
            // On a busy machine a single frame may take a minute, and no time has passed in the game.
            if (frame > c_MinFrames && Stopwatch.GetElapsedTime(start).TotalSeconds > TimeoutSeconds)
            {
                var open = GameEntry.UI.UIGroups.SelectMany(static group => group.Forms).Select(static form => form.AssetName);
                throw new TimeoutException(
                    $"{what}: waited {TimeoutSeconds} seconds in vain. Open are {string.Join(", ", open)}. The last tap reached {m_Reached}.\n"
                        + string.Join('\n', s_Log)
                );
            }

            RunFrame();
        }
    }

    /// <summary>Waits until the island is loaded. A player who was on Cloudrow last is taken to the island.</summary>
    public void WaitForIsland()
    {
        WaitForMap();
        if (MapMgr.Instance.IsInHomeMap)
        {
            GoTo(Map.Island);
        }
    }

    /// <summary>Waits until the map is loaded on which the player was last.</summary>
    public void WaitForMap()
    {
        // The first guides hide the main form soon after it has opened.
        WaitFor(
            "a map",
            static () =>
                Find("MergeMainForm") != null
                || Find("MockMainForm") != null
                || GuideManager.HasInstance && GuideManager.Instance.m_StartFinger
        );
        // While the main form slides in, it blocks all touches.
        WaitFor(
            "the whole map",
            static () => !MapMgr.Instance.IsLoading && !GameEntry.CameraManager.IsLocked && Find("m_ClickMask") == null
        );
    }

    /// <summary>Changes to another map, and waits until it is loaded.</summary>
    public void GoTo(int map)
    {
        MapMgr.Instance.ChangeMap(map);
        WaitFor(
            $"map {map}",
            () =>
                MapMgr.Instance is { MapDataLoadComplete: true, IsLoading: false } maps
                && maps.MapId == map
                && Find(maps.MapDef!.MainForm.ToString()) != null
                && !GameEntry.CameraManager.IsLocked
                && Find("m_ClickMask") == null
        );
    }

    /// <summary>Gives the player any item, as testers can.</summary>
    public void Give(int configId, int count)
    {
        GMManager.Startup();
        GMManager.C_GM_Reward(configId, count, GMManager.Add);
        CloseForms();
    }

    /// <summary>Closes all open forms, and those that open after them. Returns their names.</summary>
    public List<string> CloseForms()
    {
        List<string> closed = [];
        long start = Stopwatch.GetTimestamp();
        for (int quiet = 0; quiet < 4; quiet++)
        {
            if (Stopwatch.GetElapsedTime(start).TotalSeconds > TimeoutSeconds)
            {
                throw new TimeoutException($"Forms kept opening for {TimeoutSeconds} seconds.");
            }

            Wait(0.5f);
            if (!GameEntry.UI.IsIdle(UIGroupId.Default) || !GameEntry.UI.IsIdle(UIGroupId.Dialog))
            {
                closed.AddRange(
                    new[] { UIGroupId.Default, UIGroupId.Dialog }
                        .SelectMany(static id => GameEntry.UI.GetUIGroup(id).Forms)
                        .Select(static form => form.Name)
                );
                GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
                quiet = 0;
            }
        }

        return closed;
    }

    /// <summary>Opens a form directly, with sample data of the gallery.</summary>
    public UINode Open(UIFormId form)
    {
        GameEntry.UI.OpenUIForm(form, Gallery.SampleFor(form));
        return WaitForNode(form.ToString());
    }

    /// <summary>The tabs of a form that lead to its other pages.</summary>
    public static List<Toggle> TabsOf(UINode form)
    {
        List<Toggle> tabs = [];
        form.GetAllInChildren(tabs);
        tabs.RemoveAll(static tab => tab.Group == null || tab.IsOn || !tab.IsEnabled);
        return tabs;
    }

    public void Resize(int width, int height)
    {
        if (window == null)
        {
            Screen.Resize(width, height);
        }
        else
        {
            window.Resize(width, height);
        }
    }

    /// <summary>The topmost visible node with this name, path or text. A path may be shortened to its end.</summary>
    public static UINode? Find(string name)
    {
        LayoutBox.Refresh(Roots.UI);
        return Search(Roots.UI, name);
    }

    public UINode WaitForNode(string name)
    {
        UINode? node = null;
        WaitFor(name, () => (node = Find(name)) != null);
        return node!;
    }

    /// <summary>
    /// A point on the screen: "0.5,0.9" as parts of its width and height, "tile 3,-4" on the map, or the middle of the node that
    /// <see cref="WaitForNode"/> finds.
    /// </summary>
    public Vector2 ScreenPointOf(string thing)
    {
        if (!IsPoint(thing))
        {
            return ScreenPointOf(WaitForNode(thing));
        }

        bool isTile = thing.StartsWith(c_TilePrefix, StringComparison.Ordinal);
        float[] numbers =
        [
            .. (isTile ? thing[c_TilePrefix.Length..] : thing)
                .Split(',')
                .Select(static number => float.Parse(number, CultureInfo.InvariantCulture)),
        ];
        return isTile
            ? Camera.Main.WorldToScreen(GameUtility.GetTileV2PosByCoord((int)numbers[0], (int)numbers[1]))
            : new Vector2(numbers[0] * Screen.Width, numbers[1] * Screen.Height);
    }

    /// <summary>Whether it names a place, and not something that is looked for.</summary>
    public static bool IsPoint(string thing) =>
        thing.Replace(c_TilePrefix, "", StringComparison.Ordinal).Split(',') is { Length: 2 } numbers
        && Array.TrueForAll(numbers, static number => float.TryParse(number, CultureInfo.InvariantCulture, out _));

    /// <summary>The middle of a node on the screen.</summary>
    public static Vector2 ScreenPointOf(UINode node) => Screen.FromUI(node.ToWorld((new Vector2(0.5f) - node.Pivot) * node.Size));

    /// <summary>
    /// Taps a node after it has stopped moving, and scrolls to it before if necessary. Waits if the node is hidden or covered, and throws if it stays so.
    /// </summary>
    public void Tap(string thing)
    {
        if (IsPoint(thing))
        {
            TapAt(ScreenPointOf(thing));
            return;
        }

        TapAt(
            WaitUntilTappable(() => WaitForNode(thing))
                ?? throw new InvalidOperationException(
                    $"Nobody can tap {thing}: at {ScreenPointOf(WaitForNode(thing))} there is {Framework.Get<Pointers>().Pick(ScreenPointOf(WaitForNode(thing)))?.FullPath ?? "the map"}."
                )
        );
    }

    /// <summary>The same for a node that may be out of reach. Returns whether it was tapped.</summary>
    public bool TryTap(UINode node)
    {
        if (WaitUntilTappable(() => node) is not { } place)
        {
            return false;
        }

        TapAt(place);
        return true;
    }

    private Vector2? WaitUntilTappable(Func<UINode> find)
    {
        var place = Vector2.Zero;
        for (int frame = 0, rest = 0; rest < 2; frame++)
        {
            var node = find();
            var last = place;
            place = ScreenPointOf(node);
            bool isOpen = IsTappable(node);
            // A node that doesn't stop moving is tapped anyway after a while.
            rest = isOpen && (place == last || frame > c_MaxWaitingFrames / 2) ? rest + 1 : 0;
            if (frame > c_MaxWaitingFrames)
            {
                return null;
            }

            if (!isOpen && frame % c_FramesPerScroll == c_FramesPerScroll - 1)
            {
                ScrollTo(node);
                // As each frame in a window does.
                LayoutBox.Refresh(Roots.UI);
            }

            RunFrame();
        }

        return place;
    }

    /// <summary>Whether the node is visible and a tap on its middle reaches it.</summary>
    public static bool IsTappable(UINode node)
    {
        var place = ScreenPointOf(node);
        if (place.X < 0 || place.Y < 0 || place.X >= Screen.Width || place.Y >= Screen.Height || Opacity(node) < c_MinOpacity)
        {
            return false;
        }

        if (Pointers.ClickHandlerOf(Framework.Get<Pointers>().Pick(place)) is not { } reached)
        {
            return false;
        }

        return reached == Pointers.ClickHandlerOf(node)
            || IsIn(reached, node)
            // Pictures and texts that take no taps count if the tap reaches their button or form.
            || !node.IsPressTarget && (IsIn(node, reached) || node is Text && reached.GetInParent<UIForm>() == node.GetInParent<UIForm>());
    }

    private static bool IsIn(UINode node, UINode other) => node.FullPath.StartsWith(other.FullPath + "/", StringComparison.Ordinal);

    private static float Opacity(UINode node)
    {
        float alpha = 1;
        for (UINode? each = node; each != null; each = each.Parent as UINode)
        {
            alpha *= each.Alpha;
        }

        return alpha;
    }

    // Scrolls a list to the node. Entrances beside the map may have to be unfolded first.
    private void ScrollTo(UINode node)
    {
        if (node.GetInParent<SideList>() is { } side && Search(side, "BtnLayDown") is { } unfold && IsTappable(unfold))
        {
            TapAt(ScreenPointOf(unfold));
        }
        else if (node.GetInParent<ScrollView>() is { IsScrollable: true, MaxOffset: > 0 } list)
        {
            var way =
                list.ToLocal(node.ToWorld((new Vector2(0.5f) - node.Pivot) * node.Size)) - (new Vector2(0.5f) - list.Pivot) * list.Size;
            float beyond = list.IsVertical ? -way.Y : way.X;
            if (MathF.Abs(beyond) > (list.IsVertical ? list.Height : list.Width) * 0.4f)
            {
                list.Offset = Math.Clamp(list.Offset + beyond, 0, list.MaxOffset);
            }
        }
    }

    /// <summary>Where an item on the map can be taken, because nothing covers it there: near the middle of its tile if possible, and not at the edge of what moves before it.</summary>
    public static Vector2 ScreenPointOf(BoardItem item) =>
        FindTouchPoint(item) ?? Camera.Main.WorldToScreen(GameUtility.GetTileV2PosByCoord(item.X, item.Y));

    /// <summary>The same, after an elf that hides the whole item has walked on.</summary>
    public Vector2 WaitForTouchPoint(BoardItem item)
    {
        for (int look = 0; look < c_MaxLooks && FindTouchPoint(item) == null; look++)
        {
            Wait(c_LookSeconds);
        }

        return ScreenPointOf(item);
    }

    private static Vector2? FindTouchPoint(BoardItem item)
    {
        var foot = GameUtility.GetTileV2PosByCoord(item.X, item.Y);
        var seen = s_TouchOffsets.Select(part => foot + part).Where(IsSeen);
        return seen.Where(place => Array.TrueForAll(s_SurroundingOffsets, part => IsSeen(place + part)))
            .Concat(seen)
            .Select(static place => (Vector2?)Camera.Main.WorldToScreen(place))
            .FirstOrDefault();

        bool IsSeen(Vector2 place)
        {
            var screen = Camera.Main.WorldToScreen(place);
            return item.Entity is { } shown
                && GameEntry.InputManager.GetObjectUnderScreenPoint((int)screen.X, (int)screen.Y)?.Node == shown.Node;
        }
    }

    /// <summary>Whether a tap there reaches nothing for a moment, because something has just come up or gone.</summary>
    public static bool IsTapBlocked(Vector2 screen) => Framework.Get<Pointers>().Pick(screen)?.Name is "ClosingMask" or "SecondClick";

    /// <summary>Taps a point as soon as it takes taps again, if something has just come up or gone there.</summary>
    public void TapAt(Vector2 screen)
    {
        for (int frame = 0; frame < c_MaxWaitingFrames && IsTapBlocked(screen); frame++)
        {
            RunFrame();
        }

        TapImmediately(screen);
    }

    public void TapImmediately(Vector2 screen)
    {
        m_Reached = Framework.Get<Pointers>().Pick(screen)?.FullPath ?? "the map";
        Press(screen);
        RunFrame();
        RunFrame();
        Input.Release(0, screen);
        RunFrame();
        RunFrame();
    }

    // Without a window, layouts aren't updated before a touch.
    private static void Press(Vector2 screen)
    {
        LayoutBox.Refresh(Roots.UI);
        Input.Press(0, screen);
    }

    public void Drag(Vector2 from, Vector2 to, float seconds = 0.4f)
    {
        DragAndHold(from, to, seconds);
        Input.Release(0, to);
        RunFrame();
        RunFrame();
    }

    /// <summary>Drags without releasing the finger.</summary>
    public void DragAndHold(Vector2 from, Vector2 to, float seconds = 0.4f)
    {
        Press(from);
        RunFrame();
        int steps = Math.Max(2, (int)(seconds / c_FrameSeconds));
        for (int i = 1; i <= steps; i++)
        {
            Input.Move(0, Vector2.Lerp(from, to, i / (float)steps));
            RunFrame();
        }
    }

    public void Type(string text)
    {
        Input.TypeKey(new KeyPress(Key.None, text));
        RunFrame();
    }

    public void Press(Key key)
    {
        Input.TypeKey(new KeyPress(key));
        RunFrame();
    }

    public void TurnWheel(float notches)
    {
        Input.TurnWheel(notches);
        RunFrame();
    }

    /// <summary>Saves what is seen now. What is said on the map takes its place only after it was drawn once.</summary>
    public void SavePicture(string file)
    {
        Display.Capture().Dispose();
        RunFrame();
        SaveScreenshot(file);
    }

    public static void SaveScreenshot(string file)
    {
        using var picture = Display.Capture();
        SaveImage(picture, file);
    }

    internal static void SaveImage(SKImage picture, string file)
    {
        using var pixels = picture.PeekPixels();
        // Whoever keeps a picture wants a small one. Others are temporary, so speed matters more than size.
        using var bytes = file.EndsWith(".jpg", StringComparison.Ordinal)
            ? pixels!.Encode(SKEncodedImageFormat.Jpeg, 85)
            : pixels!.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 1));
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        File.WriteAllBytes(file, bytes!.ToArray());
    }

    // The server answers in order. With the answer to a question there is everything that it had to say before.
    private void AskServer()
    {
        if (window == null && !IsAsking && !IsAnswerWithheld && !IsAnswerDelayed && GameEntry.WebSocket is { IsConnected: true })
        {
            m_Question = Scope.Program.Ask(
                new C_USER_HEARTBEAT { GameAt = (int)TimeUtility.GetClientEpochTimestamp() },
                static (S_USER_HEARTBEAT _) => { }
            );
            // Each answer may take as long as the last.
            m_HasSent = false;
            m_Asked = 0;
        }
    }

    private void OnSent(int message) => m_HasSent = true;

    private void PaceFrame()
    {
        // What a frame brings must not depend on how fast the machine is.
        GameEntry.Template.FrameBudget = double.MaxValue;
        GameEntry.Resource.FrameBudget = double.MaxValue;
        if (m_Socket != GameEntry.WebSocket)
        {
            (m_Socket = GameEntry.WebSocket).Sent += OnSent;
        }

        if (m_HasSent)
        {
            AskServer();
        }

        bool wasAwaiting = m_IsAwaiting;
        bool isAway = GameEntry.WebSocket is { IsConnected: false };
        m_IsAwaiting =
            IsAsking
            || GameEntry.WebSocket is { IsConnecting: true }
            || (IsAnswerWithheld || IsAnswerDelayed) && CheckProtosManager.HasInstance && CheckProtosManager.Instance.ActiveProtoCount > 0;
        m_Asked =
            !m_IsAwaiting && !isAway ? 0
            : m_Asked == 0 || m_IsAwaiting && !wasAwaiting ? m_LastFrame
            : m_Asked;
        bool isAwaited =
            m_Asked != 0
            && Stopwatch.GetElapsedTime(m_Asked).TotalSeconds < (IsAnswerWithheld || isAway ? c_MaxSilenceSeconds : c_MaxAnswerSeconds);
        if (SecondsLeft(c_MinFrameSeconds) is > 0 and var rest)
        {
            Thread.Sleep(TimeSpan.FromSeconds(rest));
        }

        if (isAwaited && IsAsking && !IsAnswerWithheld && !IsAnswerDelayed && !isAway)
        {
            // An answer may take seconds if the disk is busy. No time passes in the game meanwhile, so that it comes as soon as on a fast machine.
            PauseClockDuring(static () => MainThread.WaitForPosted(TimeSpan.FromSeconds(c_MaxPauseSeconds)));
        }
        else if (GameEntry.Procedure.GetCurrentProcedure() is { UseNativeDialog: true })
        {
            // Files and tables are loading on other threads.
            PauseClockDuring(static () => MainThread.WaitForPosted(TimeSpan.FromSeconds(c_FrameSeconds)));
        }
        else if (isAwaited && SecondsLeft(m_IsAwaiting ? c_FrameSeconds : c_FrameSeconds / 4) is > 0 and var left)
        {
            MainThread.WaitForPosted(TimeSpan.FromSeconds(left));
        }

        WallClock.Skip(TimeSpan.FromSeconds(c_FrameSeconds) - Stopwatch.GetElapsedTime(m_LastFrame));
        m_LastFrame = Stopwatch.GetTimestamp();
    }

    private double SecondsLeft(double pace) => pace - Stopwatch.GetElapsedTime(m_LastFrame).TotalSeconds;

    private static UINode? Search(UINode node, string name)
    {
        for (int i = node.ChildCount - 1; i >= 0; i--)
        {
            if (
                node.Children[i] is UINode { ActiveSelf: true } and not UIForm { IsWarmingUp: true } and var child
                && CanBeFound(child)
                && (Search(child, name) ?? (HasNameOrText(child, name) ? child : null)) is { } found
            )
            {
                return found;
            }
        }

        return null;
    }

    // Folded entrances are transparent, but a player can find them by unfolding the list.
    private static bool CanBeFound(UINode node) => node.Alpha > 0 || node is EntryButton;

    private static bool HasNameOrText(UINode node, string name) =>
        node.Name == name
        || node is Text text && text.Value == name
        || name.Contains('/') && node.FullPath.EndsWith("/" + name, StringComparison.Ordinal);
}
