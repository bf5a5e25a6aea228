using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>The program in the workbench, with a hand that plays it: a page of the gallery, or the game itself.</summary>
internal sealed class GameSession : IDisposable
{
    private GameLoop m_Loop;
    private readonly LocalGame? m_Game;
    private readonly string? m_Folder;

    private GameSession(GameLoop loop, GameWindow? window, LocalGame? game = null, string? folder = null)
    {
        m_Loop = loop;
        m_Game = game;
        m_Folder = folder;
        Hand = new Hand(loop, window);
    }

    public Hand Hand { get; }

    public static GameSession OpenPage(string name, GameWindow? window = null) => new(CreatePageLoop(Gallery.Pages[name]), window);

    /// <summary>The island of the player in this folder, or of a new one whose data is deleted afterwards.</summary>
    /// <param name="isGuided">Whether guides and stories are shown. Then the method returns without waiting for the map.</param>
    /// <param name="serverUrl">The address of a server with other players. With windows, all of them use the real time.</param>
    public static GameSession OpenIsland(GameWindow? window = null, string? folder = null, bool isGuided = false, string? serverUrl = null)
    {
        string? passing = folder == null ? Directory.CreateTempSubdirectory("vantry").FullName : null;
        ToolsManager.PictureFolder = Path.Combine((folder ?? passing)!, "Pictures");
        var game = new LocalGame((folder ?? passing)!, window == null, isDebug: true) { IsGuided = isGuided };
        var stage = new GameSession(game.Start(serverUrl), window, game, passing);
        if (serverUrl == null)
        {
            game.StartServer().Wait();
        }
        else
        {
            // The hand looks things up in them.
            Server.World.Load(ContentFolder.Path);
        }

        if (isGuided)
        {
            stage.Hand.WaitFor(
                "the story or the map",
                static () => Hand.Find("PlotStoryForm") != null || Hand.Find("MergeMainForm") != null || Hand.Find("MockMainForm") != null
            );
        }
        else
        {
            stage.Hand.WaitForIsland();
        }

        return stage;
    }

    /// <summary>Cloudrow of a new player, with every house at this level.</summary>
    public static GameSession OpenStreet(GameWindow? window = null, int level = 5, bool isGuided = false)
    {
        Server.World.OnNewPlayer = player => LateGame.PrepareStreet(player, level);
        var stage = OpenIsland(window, null, isGuided);
        if (isGuided)
        {
            new OrdinaryPlayer(stage.Hand).FollowGuides();
        }

        stage.Hand.GoTo(Map.Cloudrow);
        return stage;
    }

    /// <summary>The island of a new player, as it usually is at this level.</summary>
    public static GameSession OpenIslandAtLevel(GameWindow? window, int level, bool isGuided = false, string? folder = null)
    {
        Server.World.OnNewPlayer = player =>
        {
            LateGame.PrepareIsland(player, level);
            LateGame.MergeTriples(player);
            LateGame.FinishFirstMonth(player);
        };
        return OpenIsland(window, folder, isGuided);
    }

    /// <summary>A stage with as many elves as allowed.</summary>
    public static GameSession OpenStage(GameWindow? window, int id)
    {
        Server.World.OnNewPlayer = player => LateGame.WinStagesBefore(player, id);
        var stage = OpenIsland(window);
        stage.Hand.WaitFor("how far the player is", static () => StageChapterMgr.Instance.IsUnlocked);
        var row = GameEntry.ConfigTable.Tables.DTStageList[id];
        StageChapterMgr.Instance.C_STAGE_MAP(
            id,
            ElfMgr
                .Instance.AllElfDic.Values.Where(static elf => elf.CanGoStageLevel)
                .Take(row.ElfCount)
                .Select(static elf => elf.ElfServerId)
                .ToArray()
        );
        new StagePlayer(stage.Hand).WaitForBoard();
        return stage;
    }

    public static GameLoop CreatePageLoop(Action page) =>
        new(() =>
        {
            Framework.Register(new Motions());
            Framework.Register(new Pointers());
            var files = new ResourceComponent(ContentFolder.Path);
            SpriteFile.Read(files.Read(SpriteFile.Index), files.Read);
            Effects.Register([.. EffectFile.Read(files.Read("Effects.json"))]);
            page();
        });

    /// <summary>Ends the program, and starts it again after the given time.</summary>
    /// <param name="meanwhile">Changes the player on the server meanwhile.</param>
    public void RestartAfter(TimeSpan time, Action<Server.Player>? meanwhile = null)
    {
        int id = UserDataManager.Instance.GetUserId();
        m_Loop.End();
        WallClock.Skip(time);
        if (meanwhile != null)
        {
            m_Game!
                .StartServer()
                .Result.People.RunTransaction(
                    id,
                    player =>
                    {
                        meanwhile(player);
                        return true;
                    }
                )
                .Wait();
        }

        m_Loop = m_Game!.Start();
        Hand.UseLoop(m_Loop);
        Hand.WaitForMap();
    }

    public void Dispose()
    {
        m_Loop.End();
        m_Game?.Dispose();
        Log.ToFile(null);
        if (m_Folder != null)
        {
            Directory.Delete(m_Folder, recursive: true);
        }
    }
}
