using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>
/// Plays the program as a person would: finds things by name or by what is written on them, taps, drags, types and waits. In a window time passes as
/// always; without one it flies, for client and server alike, as long as nobody waits for an answer.
/// </summary>
public sealed class Hand(GameLoop loop, GameWindow? window = null)
{
    private const float c_Frame = 1 / 60f;
    private const string c_Tile = "tile ";
    private const int c_Hesitation = 300, c_Turn = 12;
    private const float c_Faint = 0.5f;
    private const double c_QuickFrame = c_Frame / 16, c_LongestAnswer = 20, c_LongestSilence = 1;

    private long m_LastFrame = Stopwatch.GetTimestamp(), m_Asked;
    private bool m_IsAsking;
    private string m_Reached = "nothing";

    /// <summary>Somebody keeps the server's answers away, so that nobody needs to wait for them.</summary>
    public static bool IsUnheard { get; set; }

    /// <summary>Real seconds in which something must appear.</summary>
    public float Patience { get; set; } = 60;

    /// <summary>False turns frames as fast as they come.</summary>
    public bool KeepsTime { get; set; } = true;

    /// <summary>The program was ended, and started again.</summary>
    public void GoOnWith(GameLoop next) => loop = next;

    public void Frame()
    {
        if (!(window?.Step(loop) ?? loop.Step(c_Frame)))
        {
            throw new InvalidOperationException("The program has ended.");
        }
        if (window == null)
        {
            KeepPace();
        }
    }

    public void Wait(float seconds)
    {
        for (float time = 0; time < seconds; time += c_Frame)
        {
            Frame();
        }
    }

    public void WaitFor(string what, Func<bool> condition)
    {
        long start = Stopwatch.GetTimestamp();
        while (!condition())
        {
            if (Stopwatch.GetElapsedTime(start).TotalSeconds > Patience)
            {
                var open = GameEntry.UI.UIGroups.SelectMany(static group => group.Forms).Select(static form => form.AssetName);
                throw new TimeoutException($"{what}: waited {Patience} seconds in vain. Open are {string.Join(", ", open)}. The last tap reached {m_Reached}.");
            }
            Frame();
        }
    }

    /// <summary>Waits until the player stands on the island and all of it is there. Who was on Cloudrow last begins there, and comes down.</summary>
    public void WaitForIsland()
    {
        WaitForMap();
        if (MapMgr.Instance.IsInHomeMap)
        {
            GoTo(MapMgr.MergeMapId);
        }
    }

    /// <summary>Waits until the player stands where he was last, and all of it is there.</summary>
    public void WaitForMap()
    {
        // The first guides take away the frame around the map, soon after it has come.
        WaitFor("a map", static () => Find("MergeMainForm") != null || Find("MockMainForm") != null
            || GuideManager.HasInstance && GuideManager.Instance.m_StartFinger);
        // What slides in around the map takes every touch until it stands.
        WaitFor("the whole map", static () => !MapMgr.Instance.IsLoading && !GameEntry.CameraManager.IsLocked && Find("m_ClickMask") == null);
    }

    /// <summary>Leaves for another map, and waits until it is all there.</summary>
    public void GoTo(int map)
    {
        MapMgr.Instance.ChangeMap(map);
        WaitFor($"map {map}", () => MapMgr.Instance is { MapDataLoadComplete: true, IsLoading: false } maps && maps.MapId == map
            && Find(maps.MapDef!.MainForm.ToString()) != null && !GameEntry.CameraManager.IsLocked && Find("m_ClickMask") == null);
    }

    /// <summary>Gets anything that the tables know, as testers do.</summary>
    public void Give(int configId, int count)
    {
        GMManager.Startup();
        GMManager.C_GM_Reward(configId, count, GMManager.Add);
        CloseForms();
    }

    /// <summary>Closes whatever is open or comes up by itself. One congratulation follows the other.</summary>
    public void CloseForms()
    {
        for (int quiet = 0; quiet < 4; quiet++)
        {
            Wait(0.5f);
            if (!GameEntry.UI.IsIdle(UIGroupId.Default) || !GameEntry.UI.IsIdle(UIGroupId.Dialog))
            {
                GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
                quiet = 0;
            }
        }
    }

    /// <summary>Opens a form without the way that leads there, with the gallery's sample data.</summary>
    public UINode Open(UIFormId form)
    {
        GameEntry.UI.OpenUIForm(form, Gallery.SampleFor(form));
        return Get(form.ToString());
    }

    /// <summary>The tabs that lead from what a form shows now to what else it has.</summary>
    public static List<Toggle> TabsOf(UINode form)
    {
        List<Toggle> tabs = [];
        form.GetAllBelow(tabs);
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

    /// <summary>The topmost visible node with this name, the end of its path, or its text.</summary>
    public static UINode? Find(string name)
    {
        LayoutBox.Refresh(Roots.UI);
        return Search(Roots.UI, name);
    }

    public UINode Get(string name)
    {
        UINode? node = null;
        WaitFor(name, () => (node = Find(name)) != null);
        return node!;
    }

    /// <summary>
    /// A point of the screen: "0.5,0.9" as parts of its width and height, "tile 3,-4" on the map, or the middle of what
    /// <see cref="Get"/> finds.
    /// </summary>
    public Vector2 PlaceOf(string thing)
    {
        if (!IsPoint(thing))
        {
            return PlaceOf(Get(thing));
        }
        bool isTile = thing.StartsWith(c_Tile, StringComparison.Ordinal);
        float[] numbers = [.. (isTile ? thing[c_Tile.Length..] : thing).Split(',').Select(static number => float.Parse(number, CultureInfo.InvariantCulture))];
        return isTile ? Camera.Main.WorldToScreen(GameUtility.GetTileV2PosByCoord((int)numbers[0], (int)numbers[1])) : new Vector2(numbers[0] * Screen.Width, numbers[1] * Screen.Height);
    }

    private static bool IsPoint(string thing) => thing.Replace(c_Tile, "", StringComparison.Ordinal).Split(',') is { Length: 2 } numbers
        && Array.TrueForAll(numbers, static number => float.TryParse(number, CultureInfo.InvariantCulture, out _));

    /// <summary>The middle of something.</summary>
    public static Vector2 PlaceOf(UINode node) => Screen.FromUI(node.ToWorld((new Vector2(0.5f) - node.Pivot) * node.Size));

    /// <summary>
    /// Taps what has come to rest, after turning to it in a list. What a player can't see or reach is waited for, and isn't tapped if it stays so.
    /// </summary>
    public void Tap(string thing)
    {
        if (IsPoint(thing))
        {
            TapAt(PlaceOf(thing));
            return;
        }
        var place = Vector2.Zero;
        for (int frame = 0, rest = 0; rest < 2; frame++)
        {
            var node = Get(thing);
            var last = place;
            place = PlaceOf(node);
            bool isOpen = IsOpen(node);
            // What never rests is tapped as it goes by.
            rest = isOpen && (place == last || frame > c_Hesitation / 2) ? rest + 1 : 0;
            if (frame > c_Hesitation)
            {
                throw new InvalidOperationException($"Nobody can tap {thing}: at {place} there is {Framework.Get<Pointers>().Pick(place)?.FullPath ?? "the map"}.");
            }
            if (!isOpen && frame % c_Turn == c_Turn - 1)
            {
                TurnTo(node);
            }
            Frame();
        }
        TapAt(place);
    }

    /// <summary>A finger on its middle reaches it, and eyes can see it.</summary>
    public static bool IsOpen(UINode node)
    {
        var place = PlaceOf(node);
        if (place.X < 0 || place.Y < 0 || place.X >= Screen.Width || place.Y >= Screen.Height || Opacity(node) < c_Faint)
        {
            return false;
        }
        if (Pointers.ClickHandlerOf(Framework.Get<Pointers>().Pick(place)) is not { } reached)
        {
            return false;
        }
        return reached == Pointers.ClickHandlerOf(node) || IsIn(reached, node)
            // Pictures and words that take no taps tell what one on their button or form does.
            || !node.IsTarget && (IsIn(node, reached) || node is Text && reached.GetAbove<UIForm>() == node.GetAbove<UIForm>());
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

    // Lists are scrolled; the others beside the map lie behind the dots.
    private void TurnTo(UINode node)
    {
        if (node.GetAbove<SideList>() is { } side && node.GetAbove<EntryButton>() != null)
        {
            if (Search(side, "BtnMore") is { } more && IsOpen(more))
            {
                TapAt(PlaceOf(more));
            }
        }
        else if (node.GetAbove<ScrollView>() is { IsScrollable: true, MaxOffset: > 0 } list)
        {
            var way = list.ToLocal(node.ToWorld((new Vector2(0.5f) - node.Pivot) * node.Size)) - (new Vector2(0.5f) - list.Pivot) * list.Size;
            float beyond = list.IsVertical ? -way.Y : way.X;
            if (MathF.Abs(beyond) > (list.IsVertical ? list.Height : list.Width) * 0.4f)
            {
                list.Offset = Math.Clamp(list.Offset + beyond, 0, list.MaxOffset);
            }
        }
    }

    public void TapAt(Vector2 screen)
    {
        m_Reached = Framework.Get<Pointers>().Pick(screen)?.FullPath ?? "the map";
        Press(screen);
        Frame();
        Frame();
        Input.Release(0, screen);
        Frame();
        Frame();
    }

    // Without a window nothing else puts lists in order.
    private static void Press(Vector2 screen)
    {
        LayoutBox.Refresh(Roots.UI);
        Input.Press(0, screen);
    }

    public void Drag(Vector2 from, Vector2 to, float seconds = 0.4f)
    {
        Hold(from, to, seconds);
        Input.Release(0, to);
        Frame();
        Frame();
    }

    /// <summary>Drags, and doesn't let go.</summary>
    public void Hold(Vector2 from, Vector2 to, float seconds = 0.4f)
    {
        Press(from);
        Frame();
        int steps = Math.Max(2, (int)(seconds / c_Frame));
        for (int i = 1; i <= steps; i++)
        {
            Input.Move(0, Vector2.Lerp(from, to, i / (float)steps));
            Frame();
        }
    }

    public void Type(string text)
    {
        Input.Type(new KeyPress(Key.None, text));
        Frame();
    }

    public void Press(Key key)
    {
        Input.Type(new KeyPress(key));
        Frame();
    }

    public void Wheel(float notches)
    {
        Input.Wheel(notches);
        Frame();
    }

    public static void Picture(string file)
    {
        using var picture = Display.Capture();
        Save(picture, file);
    }

    internal static void Save(SKImage picture, string file)
    {
        using var pixels = picture.PeekPixels();
        // Looked at once and thrown away, it needn't be small.
        using var png = pixels!.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 1));
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        File.WriteAllBytes(file, png!.ToArray());
    }

    private void KeepPace()
    {
        bool wasAsking = m_IsAsking, isAway = GameEntry.WebSocket is { IsConnected: false };
        m_IsAsking = GameEntry.WebSocket is { IsConnecting: true }
            || CheckProtosManager.HasInstance && CheckProtosManager.Instance.ActiveProtoCount > 0
            || HeartbeatManager.HasInstance && HeartbeatManager.Instance.IsAwaited;
        m_Asked = !m_IsAsking && !isAway ? 0 : m_Asked == 0 || m_IsAsking && !wasAsking ? m_LastFrame : m_Asked;
        // A busy disk may hold up an answer for seconds. If time flew meanwhile, the game would give it up.
        bool isAwaited = m_Asked != 0 && Stopwatch.GetElapsedTime(m_Asked).TotalSeconds < (IsUnheard || isAway ? c_LongestSilence : c_LongestAnswer);
        Sleep(KeepsTime ? c_QuickFrame : 0);
        if (KeepsTime && isAwaited && Left(m_IsAsking ? c_Frame : c_Frame / 4) is > 0 and var left)
        {
            // The answer ends the waiting, however early it comes.
            MainThread.Await(TimeSpan.FromSeconds(left));
        }
        WallClock.Skip(TimeSpan.FromSeconds(c_Frame) - Stopwatch.GetElapsedTime(m_LastFrame));
        m_LastFrame = Stopwatch.GetTimestamp();
    }

    private double Left(double pace) => pace - Stopwatch.GetElapsedTime(m_LastFrame).TotalSeconds;

    private void Sleep(double pace)
    {
        if (Left(pace) is > 0 and var left)
        {
            Thread.Sleep(TimeSpan.FromSeconds(left));
        }
    }

    private static UINode? Search(UINode node, string name)
    {
        for (int i = node.ChildCount - 1; i >= 0; i--)
        {
            if (node.Children[i] is UINode { ActiveSelf: true } and not UIForm { IsComing: true } and var child && IsKnown(child)
                && (Search(child, name) ?? (IsCalled(child, name) ? child : null)) is { } found)
            {
                return found;
            }
        }
        return null;
    }

    // Entrances fade out behind the dots, and whoever taps those finds them.
    private static bool IsKnown(UINode node) => node.Alpha > 0 || node is EntryButton;

    private static bool IsCalled(UINode node, string name) =>
        node.Name == name || node is Text text && text.Value == name || name.Contains('/') && node.FullPath.EndsWith("/" + name, StringComparison.Ordinal);
}
