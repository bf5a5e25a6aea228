using System.Diagnostics;
using System.Numerics;

namespace Vantry.Workbench;

/// <summary>Plays the program as a person would: finds things by name or by what is written on them, taps, drags, types and waits.</summary>
public sealed class Hand(GameLoop loop, GameWindow? window = null)
{
    private const float c_Frame = 1 / 60f;

    /// <summary>How long something may take to appear.</summary>
    public float Patience { get; set; } = 30;

    /// <summary>Waits for the real time of each frame, as everything does that talks to a server.</summary>
    public bool KeepsTime { get; set; } = true;

    public void Frame()
    {
        long start = Stopwatch.GetTimestamp();
        bool isAlive = window?.Step(loop) ?? loop.Step(c_Frame);
        if (!isAlive)
        {
            throw new InvalidOperationException("The program has ended.");
        }
        double left = c_Frame - Stopwatch.GetElapsedTime(start).TotalSeconds;
        if (window == null && KeepsTime && left > 0)
        {
            Thread.Sleep(TimeSpan.FromSeconds(left));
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
        for (float time = 0; !condition(); time += c_Frame)
        {
            if (time > Patience)
            {
                throw new TimeoutException($"{what}: waited {Patience} seconds in vain.");
            }
            Frame();
        }
    }

    /// <summary>The topmost visible node with this name, or with this text.</summary>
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

    public void Tap(string name) => TapAt(MiddleOf(Get(name)));

    public void TapAt(Vector2 screen)
    {
        Input.Press(0, screen);
        Frame();
        Frame();
        Input.Release(0, screen);
        Frame();
        Frame();
    }

    public void Drag(Vector2 from, Vector2 to, float seconds = 0.4f)
    {
        Input.Press(0, from);
        Frame();
        int steps = Math.Max(2, (int)(seconds / c_Frame));
        for (int i = 1; i <= steps; i++)
        {
            Input.Move(0, Vector2.Lerp(from, to, i / (float)steps));
            Frame();
        }
        Input.Release(0, to);
        Frame();
        Frame();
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

    public static Vector2 MiddleOf(UINode node)
    {
        var size = node.Size;
        return Screen.FromUI(node.ToWorld((new Vector2(0.5f) - node.Pivot) * size));
    }

    public static void Picture(string file)
    {
        using var picture = Display.Capture();
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, png.ToArray());
    }

    private static UINode? Search(UINode node, string name)
    {
        for (int i = node.ChildCount - 1; i >= 0; i--)
        {
            if (node.Children[i] is UINode { ActiveSelf: true } child && (Search(child, name) ?? (IsCalled(child, name) ? child : null)) is { } found)
            {
                return found;
            }
        }
        return null;
    }

    private static bool IsCalled(UINode node, string name) => node.Name == name || node is Text text && text.Value == name;
}
