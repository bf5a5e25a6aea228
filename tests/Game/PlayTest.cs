using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>A test that plays the whole program: its own server, its own folder, no window.</summary>
public abstract class PlayTest : IDisposable
{
    private const float c_Smallest = 16;
    private const float c_GainsSeconds = 0.3f;
    private const float c_NewDaySeconds = 8;
    private const int c_MaxAnswerFrames = 40;
    private const int c_Patience = 60;
    private const int c_Pause = 20;

    // What one test has fetched is there for the next. The game looks at every file again when it starts, and fetches those that have changed.
    private static readonly string s_Fetched = Path.Combine(AppContext.BaseDirectory, "fetched");

    private readonly List<string> m_Folders = [Directory.CreateTempSubdirectory("vantry-play").FullName];
    private readonly List<string> m_Errors = [];
    private GameLoop? m_Loop;
    private int m_StartedAt;
    private Action<Vantry.Server.Player>? m_Change;
    private bool m_HasArrived;

    protected PlayTest()
    {
        TestTime.Reset();
        Framework.ShutDownComponents();
        Roots.Clear();
        Input.Reset();
        Screen.Resize(750, 1334);
        Log.Written += OnLogWritten;
        World.OnNewPlayer = Welcome;
        ToolsManager.PictureFolder = Path.Combine(m_Folders[0], "Pictures");
        HostApp.Scene = 0;
        Game = new LocalGame(m_Folders[0], isSilent: true, isDebug: true) { IsGuided = false };
    }

    /// <summary>Elves work by themselves and stand in the way, so that only tests of them have some.</summary>
    protected virtual bool HasElves => false;

    /// <summary>What goes on opens by itself after the login.</summary>
    protected virtual bool HasLoginPopups => false;

    /// <summary>Shows things that the server knows nothing of.</summary>
    protected virtual bool HasSamples { get; set; }

    /// <summary>After each test the player logs in again, and must find the same belongings and red dots. Only where no neighbours join in.</summary>
    protected virtual bool IsLoginRepeated => false;

    /// <summary>The game's files aren't there yet when it starts for the first time.</summary>
    protected virtual bool IsFirstInstall => false;

    protected string Folder => m_Folders[^1];
    protected LocalGame Game { get; private set; }
    protected Hand Hand { get; private set; } = null!;
    protected Vantry.Server.GameServer Server => Game.StartServer().Result;

    /// <summary>What the program complained about.</summary>
    protected IReadOnlyList<string> Errors => m_Errors;

    public void Dispose()
    {
        Log.Written -= OnLogWritten;
        string? fault = WrongPurse() ?? ChangedByLogin();
        World.OnNewPlayer = static _ => { };
        m_Loop?.End();
        Game.Dispose();
        Log.ToFile(null);
        m_Folders.ForEach(static folder => Directory.Delete(folder, recursive: true));
        GC.SuppressFinalize(this);
        Assert.True(fault == null, fault);
    }

    // Whatever was played: a new login shows the same.
    private string? ChangedByLogin()
    {
        if (
            !IsLoginRepeated
            || HasSamples
            || Game.IsGuided
            || m_Loop == null
            || GameEntry.WebSocket is not { IsConnected: true }
            || MapMgr.Instance is { isFriendMap: true } or { IsInStageMap: true } or { MapDataLoadComplete: false }
        )
        {
            return null;
        }

        try
        {
            Hand.TimeoutSeconds = c_Patience;
            string[] changes = LoginAgain();
            return changes.Length == 0 ? null : "A new login changes " + string.Join('\n', changes);
        }
        catch (TimeoutException error)
        {
            return error.Message;
        }
    }

    /// <summary>Returns what the player finds in another state than he left it.</summary>
    protected string[] LoginAgain()
    {
        // What a new day brings is only asked for some seconds after midnight.
        Hand.Wait(TimeUtility.IsNewDayFromOldTime(m_StartedAt) ? c_NewDaySeconds : 0);
        Hand.CloseForms();
        WaitForAnswers();
        var before = Belongings.Capture();
        StartGame();
        Hand.WaitForMap();
        Hand.CloseForms();
        WaitForAnswers();
        return [.. Belongings.Capture().FindChanges(before)];
    }

    // Whatever was played: the player sees as much as the server has.
    private string? WrongPurse()
    {
        if (HasSamples || m_Loop == null || !UserDataManager.HasInstance || GameEntry.WebSocket is not { IsConnected: true })
        {
            return null;
        }

        Hand.Wait(c_GainsSeconds);
        for (int frame = 0; frame < c_MaxAnswerFrames && Request.IsAnyPending; frame++)
        {
            Hand.RunFrame();
        }

        List<string> wrong = [];
        ActOnServer(player =>
        {
            void Compare(string name, int seen, int real) => wrong.AddRange(seen == real ? [] : [$"{name}: {seen} in place of {real}"]);
            foreach (
                var type in Enum.GetValues<Vantry.Config.CurrencyType>().Where(static type => type != Vantry.Config.CurrencyType.Comfort)
            )
            {
                Compare(
                    $"{type}",
                    UserDataManager.Instance.GetCurrencyOrProps((int)type),
                    type == Vantry.Config.CurrencyType.Power ? Vantry.Server.Purses.PowerOf(player) : player[type]
                );
            }

            foreach (var good in World.Tables.DTHomeItemDef.DataList)
            {
                Compare(
                    $"{good.ID}",
                    GameResourceMgr.GetResourceNum(good.ID),
                    player.Get<Vantry.Server.HomeData>().Goods.GetValueOrDefault(good.ID)
                );
            }

            Compare("level", UserDataManager.Instance.GetLevel(), player.Data.Level);
            Compare("things in the bag", BackpackMgr.Instance.TravellingBagDic.Count, player.Get<Vantry.Server.BagData>().Things.Count);
        });
        return wrong.Count == 0 || Request.IsAnyPending ? null : "The player sees " + string.Join(", ", wrong);
    }

    /// <summary>Starts the program, or starts it again, and waits for the island.</summary>
    protected void EnterIsland()
    {
        StartGame();
        Hand.WaitForIsland();
        ClearView();
    }

    /// <summary>Starts the program, or starts it again, and waits for nothing.</summary>
    protected void StartGame(string? serverUrl = null)
    {
        m_Loop?.End();
        string files = Path.Combine(Folder, "resources");
        // Elsewhere links are for administrators.
        if (!IsFirstInstall && !Directory.Exists(files) && !OperatingSystem.IsWindows())
        {
            Directory.CreateDirectory(s_Fetched);
            Directory.CreateSymbolicLink(files, s_Fetched);
        }

        m_Loop = Game.Start(serverUrl);
        m_StartedAt = World.Now;
        Hand = new Hand(m_Loop);
    }

    /// <summary>Ends the program and its server.</summary>
    protected void StopGame()
    {
        m_Loop?.End();
        m_Loop = null;
        Game.Dispose();
    }

    /// <summary>The program is killed, with its server, and started again from what is on disk at this moment.</summary>
    protected void RestartAfterKill()
    {
        string copy = Directory.CreateTempSubdirectory("vantry-play").FullName;
        foreach (
            string file in Directory.EnumerateFiles(m_Folders[^1]).Where(static file => !file.EndsWith("lock", StringComparison.Ordinal))
        )
        {
            File.Copy(file, Path.Combine(copy, Path.GetFileName(file)));
        }

        m_Folders.Add(copy);
        m_Loop?.End();
        m_Loop = null;
        Game.Dispose();
        Game = new LocalGame(copy, isSilent: true, isDebug: true) { IsGuided = Game.IsGuided };
        EnterIsland();
    }

    /// <summary>Enters an island on which only these things stand.</summary>
    protected void EnterIslandWith(params IEnumerable<(int ConfigId, int X, int Y)> things) =>
        EnterIslandAfter(player =>
        {
            foreach (var item in player.Island.Items.ToArray())
            {
                player.Island.Remove(item);
            }

            foreach (var (configId, x, y) in things)
            {
                player.Island.Create(configId, new CommonMap.COORD { X = x, Y = y });
            }
        });

    /// <summary>Enters an island on which something has changed: before the player's first login, unless there was one already.</summary>
    private protected void EnterIslandAfter(Action<Vantry.Server.Player> change)
    {
        StartGameAfter(change);
        Hand.WaitForIsland();
        ClearView();
    }

    /// <summary>The same, and waits for nothing.</summary>
    private protected void StartGameAfter(Action<Vantry.Server.Player> change)
    {
        if (!m_HasArrived)
        {
            m_Change = change;
            StartGame();
            return;
        }

        int id = UserDataManager.Instance.GetUserId();
        m_Loop!.End();
        m_Loop = null;
        Game.StopServer();
        using (var store = new Vantry.Server.PlayerDatabase(Path.Combine(m_Folders[^1], "server.db")))
        {
            var player = new Vantry.Server.Player(id, Vantry.Server.PlayerData.Parser.ParseFrom(store.Find(id)));
            change(player);
            store.Write(new Dictionary<int, byte[]> { [id] = player.GetSaveData().ToByteArray() });
        }

        StartGame();
    }

    /// <summary>Something happens to the player on the server, while the game runs.</summary>
    private protected void ActOnServer(Action<Vantry.Server.Player> happen) =>
        Server
            .People.RunTransaction(
                UserDataManager.Instance.GetUserId(),
                player =>
                {
                    happen(player);
                    return true;
                }
            )
            .Wait();

    /// <summary>Waits for a sound, unless it was heard already.</summary>
    protected void WaitForSound(int soundId)
    {
        string name = GameEntry.ConfigTable.Tables.DTSound[soundId].AssetName;
        Hand.WaitFor(
            $"the sound '{name}'",
            () =>
                GameEntry.Sound.PlayedSounds.Any(file =>
                    Path.GetFileNameWithoutExtension(file).TrimEnd("-234") is var heard && heard.SequenceEqual(name)
                )
        );
    }

    /// <summary>Waits until another player has done something. Hardly any time passes in the game meanwhile.</summary>
    protected void WaitForTask(Task task)
    {
        Hand.WaitFor(
            "the other player",
            () =>
            {
                Hand.PauseClockDuring(() => Task.WaitAny([task], c_Pause));
                return task.IsCompleted;
            }
        );
        Assert.Null(task.Exception);
    }

    // The first to come is the player, and all others are friends of the test.
    private void Welcome(Vantry.Server.Player player)
    {
        m_HasArrived = true;
        if (!HasElves)
        {
            player.Data.Elfs.Clear();
        }

        if (IsLoginRepeated)
        {
            // A neighbour who asks for friendship between the two logins would light another dot.
            player.Get<Vantry.Server.FriendsData>().IsKnown = true;
        }

        m_Change?.Invoke(player);
        m_Change = null;
    }

    // The player's figure walks about as elves do, and invitations open by themselves.
    private void ClearView()
    {
        foreach (
            var form in HasLoginPopups
                ? []
                : (ReadOnlySpan<Vantry.Config.UIFormId>)
                    [Vantry.Config.UIFormId.NoviceSevenDaySignInForm, Vantry.Config.UIFormId.PopUpEventForm]
        )
        {
            if (!GameEntry.UI.IsOpenOrLoading(form))
            {
                GameEntry.UIPopupMgr.PreShowPopup(new UIPopupParams(form));
            }

            if (GameEntry.UI.IsOpenOrLoading(form))
            {
                Hand.WaitFor($"{form}", () => GameEntry.UI.HasUIForm(form));
                GameEntry.UI.CloseUIForm(form);
                // Where a form closes by itself, nothing takes a tap for a moment.
                Hand.Wait(0.4f);
            }
        }

        if (!HasElves)
        {
            HideFigure();
        }
    }

    /// <summary>The player's own figure comes along to each map, and would stand before what is touched there.</summary>
    protected void HideFigure()
    {
        Hand.WaitFor("the player's figure", static () => RoleMgr.Instance.PlayerRole is { Available: true });
        GameEntry.Entity.TryHideEntity(RoleMgr.Instance.PlayerRole);
    }

    /// <summary>Taps a point of the map as soon as nobody walks or flies before it, and no form has just closed there.</summary>
    protected void TapMap(System.Numerics.Vector2 place)
    {
        WaitForFreeSight(place);
        Hand.TapAt(place);
    }

    /// <summary>Waits until nobody walks or flies before a point of the map.</summary>
    protected void WaitForFreeSight(System.Numerics.Vector2 place) =>
        Hand.WaitFor(
            "nobody before it",
            () =>
                !Hand.IsTapBlocked(place)
                && EntityUnder(place)
                    is not (ElfEntityInteractive or PlayerRoleEntityInterative or FlyItemEntityInterative or FlotageEntityInteractive)
        );

    /// <summary>Taps something that drifts by. Wherever it came up, it drifts over the middle of the screen now.</summary>
    protected void TapDrifting(FlotageEntity flotage)
    {
        flotage.Node.LocalPosition = GameEntry.CameraManager.Position2D.ToVector3();
        flotage.CalculatedTrajectory();
        Hand.TapAt(Camera.Main.WorldToScreen(flotage.Middle));
    }

    /// <summary>What a tap on a point of the map would reach.</summary>
    protected static EntityInteractive? EntityUnder(System.Numerics.Vector2 place) =>
        GameEntry.InputManager.GetObjectUnderScreenPoint((int)place.X, (int)place.Y);

    /// <summary>Taps a button in a row of the list that is in sight.</summary>
    protected void TapInRow(string form, int row, string button)
    {
        List<ListView> lists = [];
        Hand.WaitForNode(form).GetAllInChildren(lists);
        List<Button> buttons = [];
        lists.Find(static list => list.Active)!.Cells[row].GetAllInChildren(buttons);
        Hand.TryTap(buttons.Find(each => each.Name == button)!);
    }

    /// <summary>Taps a button that floats over the map.</summary>
    /// <param name="button">Its name, or the end of its path.</param>
    protected void TapFloatingButton(string button)
    {
        Hand.WaitFor(button, () => FindFloatingButton(button) != null);
        // It grows as it comes.
        Hand.Wait(0.5f);
        Hand.TapAt(FindFloatingButton(button)!.Value);
    }

    /// <summary>Where such a button is seen; null if there is none.</summary>
    protected static System.Numerics.Vector2? FindFloatingButton(string button)
    {
        List<UINode> floating = [];
        GameEntry
            .Entity.All.OfType<EntityUI>()
            .Where(static over => over.Available)
            .ToList()
            .ForEach(over => over.Node.GetAllInChildren(floating));
        return floating.Find(node => node.Active && node.FullPath.EndsWith("/" + button, StringComparison.Ordinal)) is { } found
            ? Camera.Main.WorldToScreen(found.ToWorld((new System.Numerics.Vector2(0.5f) - found.Pivot) * found.Size))
            : null;
    }

    /// <summary>Enters an island full of things that merge, give and heal.</summary>
    protected void EnterRandomIsland(Random random)
    {
        EnterIsland();
        int[] kinds = [200101, 210101, ThingId.SandBucket, 310101, 200401, 210201, 210401, 210701];
        EnterIslandWith(
            TileMgr
                .Instance.LivingTiles.Where(_ => random.Next(4) > 0)
                .Select(tile => (kinds[random.Next(kinds.Length)], tile.X, tile.Y))
                .ToArray()
        );
    }

    /// <summary>Taps something, or drags it somewhere.</summary>
    protected void DoRandomAction(Random random)
    {
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        GameEntry.CameraManager.SetCamera(MapMgr.Instance.MapDef!.DefaultCameraPos);
        var items = ItemMgr.Instance.ItemDic.Values.Where(static item => !item.Info.Dead).ToArray();
        var item = items[random.Next(items.Length)];
        var other = items[random.Next(items.Length)];
        var from = ScreenPointOf(item.Info.CoordX, item.Info.CoordY);
        if (random.Next(3) == 0)
        {
            Hand.TapAt(from);
        }
        else
        {
            Hand.Drag(from, ScreenPointOf(other.Info.CoordX + random.Next(2), other.Info.CoordY), 0.1f);
        }
    }

    /// <summary>Until nothing is asked any more, and nothing moves on the board.</summary>
    protected void WaitForAnswers()
    {
        Hand.WaitFor(
            "all answers",
            static () =>
                CheckProtosManager.Instance.ActiveProtoCount == 0
                && !MapMgr.Instance.IsOutOfDate
                && !UserDataManager.Instance.HasLevelGifts
                && ItemMgr.Instance.ItemDic.Values.All(static item => !item.IsMerging)
        );
        Hand.Wait(0.7f);
    }

    /// <summary>Puts somebody between the game and its server, who makes the way there as bad as a test wants it.</summary>
    private protected Proxy ConnectThroughProxy()
    {
        var address = new UriBuilder(GameEntry.WebSocket.m_address);
        var proxy = new Proxy(address.Port);
        address.Port = proxy.Port;
        GameEntry.WebSocket.ChangeConnected(false);
        GameEntry.WebSocket.m_address = address.ToString();
        GameEntry.WebSocket.OnConnected();
        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
        WaitForAnswers();
        return proxy;
    }

    /// <summary>The server does what is asked, but the connection goes before its answer, and comes back.</summary>
    private protected void LoseAnswer(Proxy proxy, Action ask)
    {
        proxy.KeepsAnswers = true;
        ask();
        Hand.Wait(1);
        Reconnect(proxy);
    }

    /// <summary>The connection goes and comes back. What was kept until now never arrives.</summary>
    private protected static void Reconnect(Proxy proxy)
    {
        proxy.SwallowsRequests = false;
        GameEntry.WebSocket.ChangeConnected(false);
        GameEntry.WebSocket.OnConnected();
        proxy.KeepsAnswers = false;
    }

    /// <summary>Lets frames pass, and not more however busy the machine is: a second click comes soon after the first.</summary>
    protected void RunFrames(int count)
    {
        for (int frame = 0; frame < count; frame++)
        {
            Hand.RunFrame();
        }
    }

    /// <summary>What the server has is what the player saw.</summary>
    protected void AssertServerAgrees()
    {
        WaitForAnswers();
        if (!HasElves && MapMgr.Instance.IsInGardenMap)
        {
            // Land is free when nothing stands there, and for anything.
            Assert.Equal(
                TileMgr.Instance.LivingTiles.Where(static tile => !tile.Occupied).Select(static tile => (tile.X, tile.Y)).Order(),
                TileMgr.Instance.EmptyLivingTiles.Select(static tile => (tile.X, tile.Y)).Order()
            );
            Assert.DoesNotContain(TileMgr.Instance.LivingTiles, static tile => tile.IsSubscriber);
        }

        string board = DescribeBoard();
        string purse = DescribePurse();
        EnterIsland();
        Assert.Equal(purse, DescribePurse());
        Assert.Equal(board, DescribeBoard());
    }

    /// <summary>Where a tile is seen once the view has come to rest.</summary>
    protected System.Numerics.Vector2 ScreenPointOf(int x, int y)
    {
        while (GameEntry.CameraManager.IsGliding)
        {
            Hand.RunFrame();
        }

        return Camera.Main.WorldToScreen(GameUtility.GetTileV2PosByCoord(x, y));
    }

    /// <summary>What things of the map say of themselves.</summary>
    protected static string[] VisibleSpeech() =>
        [
            .. GameEntry
                .Entity.All.OfType<UIEntityGuideEntity>()
                .Where(static each => each.Available)
                .Select(static each => ((WorldCanvas)each.Node).Content.Find("GuideText/Text")!)
                .Where(static speech => speech.Active)
                .Select(static speech => speech.GetInChildren<Text>(true)!.Value),
        ];

    protected ElfEntity WaitForElf()
    {
        ElfEntity? elf = null;
        Hand.WaitFor(
            "an elf",
            () =>
                (elf = ElfMgr.Instance.AllElfDic.Keys.Select(ElfMgr.Instance.GetElfEntity).FirstOrDefault(static each => each != null))
                != null
        );
        return elf!;
    }

    protected static ItemCtrl? ItemAt(int x, int y) => TileMgr.Instance.GetTile(x, y)?.Occupant;

    /// <summary>What stands where, to be compared.</summary>
    protected static string DescribeBoard() =>
        string.Join('\n', ItemMgr.Instance.ItemDic.Values.Select(static item => item.ToString()).Order(StringComparer.Ordinal));

    /// <summary>What the player has besides.</summary>
    protected static string DescribePurse()
    {
        var player = UserDataManager.Instance;
        return string.Join(
            '\n',
            Enum.GetValues<Vantry.Config.CurrencyType>()
                .Select(type => $"{type} {player.GetCurrencyOrProps((int)type)}")
                .Append(
                    $"level {player.GetLevel()}, {player.GetExp()}; power {player.GetElfPower()}; bag {string.Join(' ', BackpackMgr.Instance.TravellingBagDic.Keys)}"
                )
                .Concat(MainTaskMgr.Instance.MainTaskInfos.Values.Select(static info => $"task {info.TaskDef.ID} {info.TaskCompletedNum}"))
                .Concat(DailyTaskMgr.Instance.DayTaskDicts.Values.Select(static task => $"{task}"))
        );
    }

    /// <summary>What nobody can read in a form, or only a part of it.</summary>
    protected static IEnumerable<string> FindUnreadableTexts(UINode form)
    {
        // Nothing is drawn here, so that what has come since then has no place yet.
        LayoutBox.Refresh(Roots.UI);
        List<Text> texts = [];
        form.GetAllInChildren(texts);
        // A line that slides finds its end by itself.
        foreach (var text in texts.Where(static text => text.Value != "" && text.GetInParent<PaoMaDengText>() == null))
        {
            if (text.Layout.Size.X > text.Size.X + 2 || text.Layout.Size.Y > text.Size.Y + 2)
            {
                yield return $"\"{text.Value}\" runs out of its box of {text.Size.X:0} x {text.Size.Y:0}";
            }
            else if (MathF.Round(text.Layout.FontSize) < c_Smallest)
            {
                yield return $"\"{text.Value}\" is set in {text.Layout.FontSize:0.0}";
            }
        }
    }

    private void OnLogWritten(LogLevel level, string message)
    {
        if (level >= LogLevel.Error || message.StartsWith("There is no picture", StringComparison.Ordinal))
        {
            m_Errors.Add(message);
        }
    }
}
