using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>A test that plays the whole program: its own server, its own folder, no window.</summary>
public abstract class PlayTest : IDisposable
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry-play").FullName;
    private readonly List<string> m_Errors = [];
    private GameLoop? m_Loop;

    protected PlayTest()
    {
        Framework.Clear();
        Roots.Clear();
        Screen.Resize(750, 1334);
        Log.Written += Listen;
        Game = new LocalGame(m_Folder, true, true);
    }

    protected LocalGame Game { get; }
    protected Hand Hand { get; private set; } = null!;

    /// <summary>What the program complained about.</summary>
    protected IReadOnlyList<string> Errors => m_Errors;

    public void Dispose()
    {
        Log.Written -= Listen;
        m_Loop?.End();
        Game.Dispose();
        Log.ToFile(null);
        Directory.Delete(m_Folder, true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Starts the program, or starts it again, and waits for the island.</summary>
    protected void Enter()
    {
        m_Loop?.End();
        m_Loop = Game.Start();
        Hand = new Hand(m_Loop);
        Hand.WaitForIsland();
    }

    protected static System.Numerics.Vector2 At(int x, int y) => Camera.Main.WorldToScreen(GameUtility.GetTileV2PosByCoord(x, y));

    protected static ItemCtrl? On(int x, int y) => TileMgr.Instance.GetTile(x, y)?.Occupant;

    /// <summary>What stands where, to be compared.</summary>
    protected static string Board() => string.Join('\n', ItemMgr.Instance.Items.Select(static item => item.ToString()).Order(StringComparer.Ordinal));

    private void Listen(LogLevel level, string message)
    {
        if (level >= LogLevel.Error)
        {
            m_Errors.Add(message);
        }
    }
}
