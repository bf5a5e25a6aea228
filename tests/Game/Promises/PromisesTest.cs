using System.Collections;
using CommonMap;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Keeps the promises of all features, see <see cref="Promises"/>, in one game.</summary>
public sealed class PromisesTest : PlayTest
{
    internal static readonly Promises[] All =
    [
        .. typeof(Promises)
            .Assembly.GetTypes()
            .Where(static type => type.IsSubclassOf(typeof(Promises)))
            .OrderBy(static type => type.Name, StringComparer.Ordinal)
            .Select(static type => (Promises)Activator.CreateInstance(type)!),
    ];

    private static readonly string s_Feature = Environment.GetEnvironmentVariable("PROMISES") ?? "";

    // "PROMISES=Talk" chooses those of TalkPromises.
    private static readonly Promises[] s_Chosen =
    [
        .. All.Where(static each => each.GetType().Name.StartsWith(s_Feature, StringComparison.Ordinal)),
    ];

    // They show what others are just doing, and ask for it when they open.
    private static readonly UIFormId[] s_ChangingForms = [UIFormId.FriendsForm, UIFormId.FriendGiftLogForm, UIFormId.SocialClubListForm];

    // What others say and write comes at any time, and the mark for today's journeys only with the first login.
    private static readonly string[] s_ChangingRedDots = ["Chat", "Mail", "Travel.Daily"];

    // Packs are offered to whoever comes back.
    private static readonly string[] s_ExpectedChanges = ["packs that go on", "UnlimitPack"];

    // Their gains fly to where they are counted. Whoever cooks finds glow grass as well, which is only seen in the bag.
    private static readonly UIFormId[] s_FlyingGainForms =
    [
        UIFormId.DailyTaskForm,
        UIFormId.GoalPlanTaskForm,
        UIFormId.CourseForm,
        UIFormId.KitchenForm,
    ];

    // What they show keeps its place until they are opened again, and then other rows may be in sight.
    private static readonly UIFormId[] s_LongLists = [UIFormId.MailForm, UIFormId.DailyTaskForm];

    private const int c_Taps = 4;
    private const int c_LooksPerTap = 20;
    private const int c_MaxWaitSeconds = 30;
    private const int c_SecondsBeforeMidnight = 300;
    private const int c_Plenty = 3;
    private const float c_Patience = 45;
    private const float c_MorePatience = 60;
    private const float c_NewDaySeconds = 8;

    private readonly List<string> m_Faults = [];

    static PromisesTest() => Assert.True(s_Chosen.Length > 0, $"There are no promises called {s_Feature}.");

    [Fact]
    public void Forms_follow_refusals_pass_and_a_new_login_changes_nothing()
    {
        EnterFurnished();
        var atFirst = Belongings();
        using var proxy = ConnectThroughProxy();
        Check(static page => page is { IsOnCloudrow: false, During: null }, proxy);
        // Midnight would bring much up to date.
        CheckLogin();
        using var other = ConnectThroughProxy();
        Hand.GoTo(Map.Cloudrow);
        Check(static page => page is { IsOnCloudrow: true, During: null }, other);
        CheckNight(static page => page is { IsOnCloudrow: true, During: null });
        Hand.GoTo(Map.Island);
        CheckNight(static page => page is { IsOnCloudrow: false, During: null }, [.. All.SelectMany(static each => each.ServerChanges)]);
        All.SelectMany(static each => each.PlayerActions).ToList().ForEach(static act => act());
        var before = CheckLogin();
        m_Faults.AddRange(
            before
                .Keys.Where(name => before[name].SequenceEqual(atFirst[name]))
                .Select(static name => $"Nothing has changed {name}, so that nobody knows whether it is kept")
        );
        m_Faults.AddRange(Errors);
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
    }

    [Fact]
    public void Whatever_comes_and_goes_keeps_its_promises_too()
    {
        EnterLater();
        foreach (var next in Occasions())
        {
            using var proxy = ConnectThroughProxy();
            Check(page => page.During == next, proxy);
            CheckNight(page => page.During == next);
            // What the new day brings is there already.
            m_Faults.AddRange(
                LoginAgain()
                    .Where(static change => !s_ExpectedChanges.Any(change.Contains))
                    .Select(change => $"During {next.Kind} a new login changes {change}")
            );
        }

        m_Faults.AddRange(Errors);
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
    }

    /// <summary>The server does what is asked, and the connection breaks before anybody hears of it.</summary>
    [Fact]
    public void What_was_done_is_seen_and_not_done_again_though_its_answer_was_lost()
    {
        EnterFurnished();
        using var proxy = ConnectThroughProxy();
        // Some of what players do builds on this, such as a club.
        Happen(
            static (player, gains) =>
                All.SelectMany(static each => each.FormUpdates)
                    .Where(static row => row.Page.During == null)
                    .ToList()
                    .ForEach(row => row.Change?.Invoke(player, gains))
        );
        CheckLosses(static page => page is { IsOnCloudrow: false, During: null }, proxy);
        Hand.GoTo(Map.Cloudrow);
        CheckLosses(static page => page is { IsOnCloudrow: true, During: null }, proxy);
        Hand.GoTo(Map.Island);
        Clear();
        m_Faults.AddRange(
            LoseAnswers(() => All.SelectMany(static each => each.PlayerActions).ToList().ForEach(static act => act()), proxy)
                .Select(static request => $"{request} is sent again")
        );
        m_Faults.AddRange(LoginAgain().Select(static change => $"A new login changes {change}"));
        m_Faults.AddRange(Errors);
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
    }

    [Fact]
    public void Whatever_comes_and_goes_shows_what_was_done_though_its_answer_was_lost()
    {
        EnterLater();
        using var proxy = ConnectThroughProxy();
        foreach (var next in Occasions())
        {
            CheckLosses(page => page.During == next, proxy);
        }

        m_Faults.AddRange(Errors);
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
    }

    [Fact]
    public void Things_on_the_island_can_be_used_again_after_a_refusal_and_a_broken_connection()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player[CurrencyType.Diamond] = 1000;
            player.Island.Items.ToList().ForEach(player.Island.Remove);
            s_Chosen.SelectMany(static each => each.Things).ToList().ForEach(thing => thing.Bring(player));
        });
        using var proxy = ConnectThroughProxy();
        foreach (var thing in s_Chosen.SelectMany(static each => each.Things))
        {
            Try(thing.Name, () => CheckThing(thing, proxy));
        }

        Clear();
        m_Faults.AddRange(Errors);
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
        AssertServerAgrees();
    }

    // A player to whom whatever comes and goes is open.
    private void EnterLater() =>
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 30;
            // Things count once they lie on the land.
            player.Island.Items.Take(20).ToList().ForEach(player.Island.Remove);
            All.SelectMany(static each => each.Setups).ToList().ForEach(prepare => prepare(player));
            Rest(player);
        });

    // Whatever comes and goes, each when it has begun.
    private IEnumerable<Promises.Occasion> Occasions()
    {
        var left = s_Chosen
            .SelectMany(static each => each.Pages)
            .Select(static page => page.During)
            .OfType<Promises.Occasion>()
            .Distinct()
            .ToList();
        while (left.MinBy(static each => Calendar.RunOf(each.Kind)!.Start) is { } next)
        {
            left.Remove(next);
            if (Calendar.RunOf(next.Kind) is { IsOn: false, Start: var start })
            {
                WallClock.Skip(TimeSpan.FromSeconds(start + 60 - World.Now));
            }

            Hand.WaitFor($"{next.Kind}", () => ActivityMgr.Instance.GetActivity(next.Kind) != null);
            Happen(next.Prepare);
            ActivityMgr.Instance.GetActivity(next.Kind)!.Refresh();
            yield return next;
        }
    }

    private void EnterFurnished() =>
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 2);
            // Letters wait for room.
            Array.ForEach([1, 2, 3], area => Land.OpenArea(player, area));
            player.Data.Tiles.ToList().ForEach(tile => player.Island.Heal(tile.X!.Value, tile.Y!.Value, int.MaxValue));
            All.SelectMany(static each => each.Setups).ToList().ForEach(prepare => prepare(player));
            Rest(player);
        });

    // Whatever elves pick and squirrels bring by themselves would be counted between two looks, or asked for while answers are lost.
    private static void Rest(Player player)
    {
        player.Data.Setting.IsAutoHarvest = 0;
        foreach (var item in player.Island.Items.Where(static item => World.ItemDefOf(item.ConfigId).CanNearbyGeneration).ToArray())
        {
            player.Island.Remove(item);
        }
    }

    private void CheckLosses(Func<Promises.Page, bool> isHere, Proxy proxy)
    {
        Clear();
        foreach (var row in s_Chosen.SelectMany(static each => each.FormUpdates).Where(row => row.Deed != null && isHere(row.Page)))
        {
            Try(row.Page, () => CheckLoss(row.Page, row.Deed!, proxy));
        }

        foreach (var row in s_Chosen.SelectMany(static each => each.Retried).Where(row => isHere(row.Page)))
        {
            Try(
                row.Page,
                () =>
                {
                    // Enough to pay a second time.
                    if (row.Price?.Invoke() is var (id, count))
                    {
                        Happen((player, gains) => player.Give(id, count * c_Plenty - player.CountOf(id), gains));
                    }

                    object? before = null;
                    CheckLoss(
                        row.Page,
                        () =>
                        {
                            before = row.Outcome();
                            Hand.Tap(row.Button);
                        },
                        proxy,
                        row.IsNextShown
                    );
                    if (Equals(before, row.Outcome()))
                    {
                        Blame(row.Page, $"nobody learns what {row.Button} has done");
                    }
                }
            );
        }
    }

    private void CheckLoss(Promises.Page page, Action deed, Proxy proxy, bool isNextShown = false)
    {
        Open(page);
        foreach (string request in LoseAnswers(deed, proxy))
        {
            Blame(page, $"{request} is sent again");
        }

        GameEntry.UI.CloseUIForm(UIGroupId.Dialog);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(0.5f);
        if (!isNextShown && GameEntry.UI.HasUIForm(page.Form) && FaultOf(page, Words(page.Form)) is { } fault)
        {
            Blame(page, $"after a lost answer it {fault}");
        }

        Clear();
    }

    // Returns what was asked again by itself, and would change something a second time.
    private string[] LoseAnswers(Action deed, Proxy proxy)
    {
        List<int> sent = [];
        void OnSent(int id) => sent.Add(id);
        GameEntry.WebSocket.Sent += OnSent;
        try
        {
            LoseAnswer(proxy, deed);
            int[] lost = [.. sent.Except(Vantry.Server.Feature.Queries)];
            Assert.NotEmpty(lost);
            sent.Clear();
            Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
            WaitForAnswers();
            return [.. sent.Intersect(lost).Select(static id => MessageTypes.RequestOf(id)!.Name)];
        }
        finally
        {
            GameEntry.WebSocket.Sent -= OnSent;
            proxy.KeepsAnswers = false;
        }
    }

    private void CheckThing(Promises.Thing thing, Proxy proxy)
    {
        Clear();
        string before = Truth(thing);
        object? outcome = thing.Outcome();
        int refusals = 0;
        int requests = 0;
        void OnRefused() => refusals++;
        void OnSent(int _) => requests++;
        GameEntry.WebSocket.Refused += OnRefused;
        try
        {
            Use(thing, () => proxy.GarblesNextRequest = true);
            WaitForAnswers();
            Clear();
            CheckTruth("a refusal");
            Use(
                thing,
                () =>
                {
                    proxy.SwallowsRequests = true;
                    GameEntry.WebSocket.Sent += OnSent;
                }
            );
            GameEntry.WebSocket.Sent -= OnSent;
            GameEntry.WebSocket.ChangeConnected(false);
            proxy.SwallowsRequests = false;
            GameEntry.WebSocket.OnConnected();
            Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
            WaitForAnswers();
            Clear();
            if (requests == 0)
            {
                m_Faults.Add($"{thing.Name} does nothing any more after a refusal");
            }

            // Some ask again by themselves.
            if (Equals(thing.Outcome(), outcome))
            {
                CheckTruth("a broken connection");
                // Some want a moment between two taps.
                for (int i = 0; i < c_Taps * c_LooksPerTap && Equals(thing.Outcome(), outcome); i++)
                {
                    if (i % c_LooksPerTap == 0)
                    {
                        Use(thing);
                    }

                    Hand.Wait(0.1f);
                }

                WaitForAnswers();
                // A key is still on its way to the door.
                Hand.WaitFor("a map that takes touches", static () => GameEntry.InputManager.AllowEntityDrag);
                if (Equals(thing.Outcome(), outcome))
                {
                    m_Faults.Add($"{thing.Name} does nothing any more after a broken connection");
                }
            }

            if (refusals != 1)
            {
                m_Faults.Add($"{thing.Name} is refused {refusals} times in place of one");
            }
        }
        finally
        {
            GameEntry.WebSocket.Refused -= OnRefused;
            GameEntry.WebSocket.Sent -= OnSent;
            proxy.GarblesNextRequest = false;
            proxy.SwallowsRequests = false;
        }

        void CheckTruth(string what)
        {
            string[] old = before.Split('\n');
            string[] now = Truth(thing).Split('\n');
            if (!old.SequenceEqual(now))
            {
                m_Faults.Add(
                    $"{thing.Name} shows after {what} \"{string.Join(", ", now.Except(old))}\" in place of \"{string.Join(", ", old.Except(now))}\""
                );
            }
        }
    }

    private static string Truth(Promises.Thing thing) => $"{thing.Outcome()}\n{DescribeBoard()}\n{DescribePurse()}";

    // Whatever is meant to happen to its request begins with the last touch.
    private void Use(Promises.Thing thing, Action? atLast = null)
    {
        GameEntry.GameEntityMoverManager.DeSelect();
        Hand.WaitFor(thing.Name, () => thing.Find() != null && Hand.Find("m_InfoBarPanelTrans") == null);
        var found = thing.Find()!;
        if (found is FlotageEntity flotage)
        {
            atLast?.Invoke();
            TapDrifting(flotage);
        }
        else
        {
            GameEntry.CameraManager.SetCamera(found.Node.Position.ToVector2());
            var place = found is MergeItemEntity { Ctrl: { } item }
                ? Hand.ScreenPointOf(item)
                : Camera.Main.WorldToScreen(((FlyItemEntity)found).Middle);
            if (thing.Button == null)
            {
                if (found is MergeItemEntity { ItemDef: not { TapDouble: false, ClickableGeneration: true } })
                {
                    TapMap(place);
                    Hand.Wait(0.5f);
                }

                atLast?.Invoke();
                Hand.TapAt(place);
            }
            else
            {
                bool IsSeen() => Hand.Find(thing.Button) != null || FindFloatingButton(thing.Button) != null;
                for (int tap = 0; tap < 2 && !IsSeen(); tap++)
                {
                    TapMap(place);
                    Hand.Wait(0.5f);
                }

                Hand.WaitFor(thing.Button, IsSeen);
                Hand.Wait(0.5f);
                atLast?.Invoke();
                if (FindFloatingButton(thing.Button) is { } over)
                {
                    Hand.TapAt(over);
                }
                else
                {
                    Hand.Tap(thing.Button);
                }
            }
        }

        for (int frame = 0; frame < 10; frame++)
        {
            Hand.RunFrame();
        }
    }

    private void Check(Func<Promises.Page, bool> isHere, Proxy proxy)
    {
        Clear();
        foreach (var row in s_Chosen.SelectMany(static each => each.FormUpdates).Where(row => isHere(row.Page)))
        {
            Try(row.Page, () => CheckFollower(row));
        }

        foreach (var row in s_Chosen.SelectMany(static each => each.Retried).Where(row => isHere(row.Page)))
        {
            Try(row.Page, () => CheckRetry(row, proxy));
        }
    }

    // Returns what the player had before.
    private Dictionary<string, string[]> CheckLogin()
    {
        Clear();
        // What was paid is still on its way to the map.
        Hand.Wait(3);
        WaitForAnswers();
        var forms = Forms();
        var before = Belongings();
        EnterIsland();
        var formsNow = Forms();
        m_Faults.AddRange(
            formsNow
                .Keys.Union(forms.Keys)
                .Where(form => forms.GetValueOrDefault(form) != formsNow.GetValueOrDefault(form))
                .Select(form =>
                    $"{form} showed before a new login {forms.GetValueOrDefault(form)}\nand after it {formsNow.GetValueOrDefault(form)}"
                )
        );
        foreach (var (name, after) in Belongings())
        {
            m_Faults.AddRange(before[name].Except(after).Select(lost => $"A new login changes {name}: {lost} is gone"));
            m_Faults.AddRange(after.Except(before[name]).Select(added => $"A new login changes {name}: {added} is there"));
        }

        return before;
    }

    // One that is broken doesn't keep the others from being looked at.
    private void Try(Promises.Page page, Action check) => Try($"{page.Form} {page.Tab} {page.During?.Kind}", check);

    private void Try(string what, Action check)
    {
        try
        {
            Hand.TimeoutSeconds = c_Patience;
            check();
        }
        catch (Exception error)
        {
            m_Faults.Add($"{what}: {error.Message}");
            Clear();
        }
        finally
        {
            Hand.TimeoutSeconds = c_MorePatience;
        }
    }

    private void Blame(Promises.Page page, string fault) => m_Faults.Add($"{page.Form} {page.Tab} {page.During?.Kind}: {fault}");

    // Elves go on working, and may change something just between two looks, but hardly twice.
    private void CheckFollower(Promises.FormUpdate row)
    {
        if (FaultOf(row) != null && FaultOf(row) is { } fault)
        {
            Blame(row.Page, fault);
        }
    }

    private string? FaultOf(Promises.FormUpdate row)
    {
        string before = Open(row.Page);
        // It goes on listening after the first time.
        for (int time = 0; time < 2; time++)
        {
            if (row.Change != null)
            {
                Happen(row.Change);
            }

            row.Deed?.Invoke();
            WaitForAnswers();
        }

        // What time brings a second later is looked for once a second, by a clock that may be a second behind the server's.
        Hand.Wait(3);
        string after = Words(row.Page.Form);
        return after == before ? $"shows nothing of what has changed: {after}" : FaultOfReturn(row.Page, after);
    }

    // After a broken connection most things are asked anew, so that nothing is left of what the client has only reckoned.
    private string? FaultOfReturn(Promises.Page page, string? after)
    {
        Clear();
        string[] before = Dots();
        GameEntry.WebSocket.ChangeConnected(false);
        GameEntry.WebSocket.OnConnected();
        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
        WaitForAnswers();
        string[] now = Dots();
        return after != null && FaultOf(page, after) is { } fault ? fault
            : before.SequenceEqual(now) ? null
            : $"marks \"{string.Join(", ", before.Except(now))}\" in place of \"{string.Join(", ", now.Except(before))}\"";
    }

    private static string[] Dots() =>
        [
            .. PursePromises
                .LitBelow(GameEntry.RedDot.Root)
                .Where(static name => !s_ChangingRedDots.Any(name.Contains))
                .Order(StringComparer.Ordinal),
        ];

    // Opens it again, and looks whether that shows anything else.
    private string? FaultOf(Promises.Page page, string after)
    {
        Clear();
        string now = Open(page);
        // Some show one thing after the other.
        for (int i = 0; i < c_MaxWaitSeconds && now != after; i++)
        {
            Hand.Wait(1);
            now = Words(page.Form);
        }

        Clear();
        string[] old = after.Split(FormText.Gap);
        string[] shown = now.Split(FormText.Gap);
        string[] gone = [.. old.Except(shown)];
        string[] added = [.. shown.Except(old)];
        // Gifts of one kind are told by their hours, which go on meanwhile.
        return now == after || gone.Length + added.Length == 0 && page.Form == UIFormId.FriendGiftLogForm
            ? null
            : $"still shows \"{string.Join(FormText.Gap, gone)}\" and opened again \"{string.Join(FormText.Gap, added)}\": {now}";
    }

    // Neither others nor midnight wait until forms are closed.
    private void CheckNight(Func<Promises.Page, bool> isHere, params Action<Player, RESOURCE>[] others)
    {
        // Each form is open once at a time.
        foreach (
            var pages in s_Chosen
                .SelectMany(static each => each.Pages)
                .Where(page => isHere(page) && page.From == page.Form && !s_ChangingForms.Contains(page.Form))
                .Distinct()
                .GroupBy(static page => page.Form)
                .SelectMany(static same => same.Index())
                .GroupBy(static each => each.Index, static each => each.Item)
        )
        {
            var faults = FaultsOfNight(pages, others);
            // As above.
            foreach (var (page, fault) in faults.Count > 0 ? FaultsOfNight(faults.Keys, others) : faults)
            {
                Blame(page, $"after midnight it {fault}");
            }
        }
    }

    private Dictionary<Promises.Page, string> FaultsOfNight(IEnumerable<Promises.Page> pages, Action<Player, RESOURCE>[] others)
    {
        SkipTo(c_SecondsBeforeMidnight);
        foreach (var page in pages)
        {
            Try(page, () => Open(page));
        }

        Array.ForEach(others, Happen);
        SkipTo(1);
        Hand.Wait(c_NewDaySeconds);
        // Some end then, or close.
        var left = pages
            .Where(static page =>
                GameEntry.UI.HasUIForm(page.Form) && (page.During == null || ActivityMgr.Instance.GetActivity(page.During.Kind) != null)
            )
            .ToDictionary(static page => page, static page => Words(page.Form));
        Clear();
        Dictionary<Promises.Page, string> faults = [];
        foreach (var (page, after) in left)
        {
            Try(
                page,
                () =>
                {
                    if (FaultOf(page, after) is { } fault)
                    {
                        faults.Add(page, fault);
                    }
                }
            );
        }

        return faults;
    }

    private void SkipTo(int secondsBeforeMidnight)
    {
        WallClock.Skip(
            TimeSpan.FromSeconds(TimeUtility.GetNextDayZeroTimeStamp() - TimeUtility.GetClientEpochTimestamp() - secondsBeforeMidnight)
        );
        Hand.Wait(1);
    }

    private void CheckRetry(Promises.Retry row, Proxy proxy)
    {
        if (row.Price?.Invoke() is var (id, count))
        {
            Happen((player, gains) => player.Give(id, count - player.CountOf(id), gains));
        }

        Open(row.Page);
        string shown = Whole(row.Page);
        // Some is asked for with the form.
        object? before = row.Outcome();
        proxy.GarblesNextRequest = true;
        Hand.Tap(row.Button);
        Hand.WaitFor($"what {row.Button} asks", () => !proxy.GarblesNextRequest && !Request.IsAnyPending);
        Hand.Wait(0.2f);
        if (!Equals(before, row.Outcome()))
        {
            // Something else was asked just before, and refused instead.
            Clear();
            return;
        }

        GameEntry.UI.CloseUIForm(UIGroupId.Dialog);
        List<CommonRewardInfo> gains = [];
        var listening = new Scope("gains");
        listening.Subscribe<GainsAppliedEventArgs>(e => gains.AddRange(RewardInfoManager.GetResourceInfo(e.Gains)));
        bool isRefused = false;
        void Listen() => isRefused = true;
        GameEntry.WebSocket.Refused += Listen;
        // Some want a moment between two taps.
        for (int i = 0; i < c_Taps * c_LooksPerTap && Equals(before, row.Outcome()); i++)
        {
            if (i % c_LooksPerTap == 0)
            {
                TapHastily(row.Button, proxy);
                Hand.WaitFor($"the answer to {row.Button}", static () => !Request.IsAnyPending);
            }

            Hand.Wait(0.1f);
        }

        listening.End();
        GameEntry.WebSocket.Refused -= Listen;
        if (isRefused)
        {
            Blame(row.Page, $"whoever taps {row.Button} twice is refused");
        }

        if (Equals(before, row.Outcome()))
        {
            Blame(row.Page, $"after a refusal {row.Button} does nothing any more");
            Clear();
            return;
        }

        CheckGains(row, gains);
        CheckOwnDeed(row, shown);
        Clear();
        CheckSecondDeed(row);
        Clear();
    }

    // Twice before the server can have answered.
    private void TapHastily(string button, Proxy proxy)
    {
        proxy.KeepsAnswers = true;
        Hand.Tap(button);
        if (Hand.Find(button) is { } still)
        {
            Hand.TapImmediately(Hand.ScreenPointOf(still));
        }

        proxy.KeepsAnswers = false;
    }

    // Money and things that a tap brings are shown, unless the form plays with them first.
    private void CheckGains(Promises.Retry row, List<CommonRewardInfo> gains)
    {
        var left =
            row.IsNextShown || s_FlyingGainForms.Contains(row.Page.Form)
                ? []
                : gains.FindAll(static gain =>
                    GameEntry.ConfigTable.Tables.GetConfigIdType(gain.configId) is ConfigIdType.CurrencyId or ConfigIdType.ItemId
                );
        for (int i = 0; i < c_LooksPerTap * 3 && left.Count > 0; i++)
        {
            string seen = string.Join(
                FormText.Gap,
                Enum.GetValues<UIGroupId>()
                    .SelectMany(static group => GameEntry.UI.GetUIGroup(group).Forms)
                    .Where(form => form is not MainForm && form.Name != $"{row.Page.Form}")
                    .Select(static form => FormText.Of(form))
            );
            left.RemoveAll(gain => seen.Contains($"<{UIExtension.GetUIEntityAssetName(gain.configId)}", StringComparison.Ordinal));
            Hand.Wait(0.1f);
        }

        if (left.Count > 0)
        {
            Blame(
                row.Page,
                $"{row.Button} brings without a word {string.Join(", ", left.Select(static gain => $"{gain.Count} of {gain.configId}"))}"
            );
        }
    }

    private void CheckOwnDeed(Promises.Retry row, string before)
    {
        // Congratulations come first.
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIGroupId.Dialog);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(0.5f);
        bool IsOpen() => GameEntry.UI.HasUIForm(row.Page.Form);
        for (int i = 0; i < c_MaxWaitSeconds && IsOpen() && Whole(row.Page) == before; i++)
        {
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
            Hand.Wait(1);
        }

        if (IsOpen() && Whole(row.Page) == before)
        {
            Blame(row.Page, $"shows nothing of what {row.Button} has done: {before}");
        }

        if (FaultOfReturn(row.Page, !row.IsNextShown && IsOpen() ? Words(row.Page.Form) : null) is { } fault)
        {
            Blame(row.Page, $"after {row.Button} it {fault}");
        }
    }

    // What can't be had again says so itself, before anybody asks the server.
    private void CheckSecondDeed(Promises.Retry row)
    {
        Open(row.Page);
        string shown = Whole(row.Page);
        if (Hand.Find(row.Button) is not { } button || !Hand.IsTappable(button))
        {
            return;
        }

        object? before = row.Outcome();
        bool isRefused = false;
        void Listen() => isRefused = true;
        GameEntry.WebSocket.Refused += Listen;
        Hand.Tap(row.Button);
        Hand.WaitFor($"the second answer to {row.Button}", static () => !Request.IsAnyPending);
        Hand.Wait(0.2f);
        GameEntry.WebSocket.Refused -= Listen;
        if (isRefused)
        {
            Blame(row.Page, $"the second time {row.Button} is refused");
        }
        else if (!Equals(before, row.Outcome()))
        {
            CheckOwnDeed(row, shown);
        }
    }

    // Whatever can be opened around the island, unless only one feature is looked at.
    private Dictionary<UIFormId, string> Forms()
    {
        Dictionary<UIFormId, string> forms = [];
        if (s_Feature != "")
        {
            return forms;
        }

        var entrances = GameEntry.ConfigTable.Tables.DTEntranceList.DataList.Where(static row =>
            row.GetMainMapUILocation != null && EntranceMgr.Instance.IsUnlockEntrance(row.ID)
        );
        foreach (
            var form in entrances
                .Select(static row => row.UIFormId)
                .Except([UIFormId.MockMainForm, UIFormId.SocialClubStartForm, .. s_ChangingForms])
                .Concat([UIFormId.SettingForm, UIFormId.UserInfoForm])
        )
        {
            var page = new Promises.Page(form, null, null, IsOnCloudrow: false, null, form);
            Try(page, () => forms[form] = Open(page));
            Clear();
        }

        return forms;
    }

    // By the server's messages, as in play.
    private void Happen(Action<Player, RESOURCE> change)
    {
        var gains = new RESOURCE();
        Server
            .People.RunTransaction(
                UserDataManager.Instance.GetUserId(),
                player =>
                {
                    change(player, gains);
                    return 0;
                }
            )
            .Wait();
        // Its answer comes after whatever was pushed.
        bool isHeard = false;
        Scope.Program.Ask(new GameExpand.C_GET_MAIL_INFO(), (GameExpand.S_GET_MAIL_INFO _) => isHeard = true);
        Hand.WaitFor("what has happened", () => isHeard);
        AnalysisServerMgr.SyncAnalysisServerResourceData(gains, UIExtension.GetSceneStart());
        Hand.Wait(1);
    }

    private string Open(Promises.Page page)
    {
        if (
            !FormOpeners.Open(
                page.From,
                page.With is Func<object?> ask ? ask() : page.With,
                static (form, with) => GameEntry.UI.OpenUIForm(form, with)
            )
        )
        {
            return "";
        }

        string shown = Look(page.From);
        if (page.Tab == null)
        {
            return shown;
        }

        Hand.Tap(page.Tab);
        return Look(page.Form);
    }

    private string Look(UIFormId form)
    {
        Hand.WaitForNode(form.ToString());
        Hand.Wait(1);
        return Words(form);
    }

    // Closes whatever has come up.
    private void Clear()
    {
        for (int quiet = 0; quiet < 2; quiet++)
        {
            if (!GameEntry.UI.IsIdle(UIGroupId.Default) || !GameEntry.UI.IsIdle(UIGroupId.Dialog))
            {
                GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
                quiet = 0;
            }

            Hand.Wait(0.4f);
        }
    }

    // With red dots and bars.
    private static string Whole(Promises.Page page) => FormText.Of(Hand.Find($"{page.Form}"));

    // What sways may pass what stands beside it. Lists go on below what is seen of them, and figures wear something.
    private static string Words(UIFormId form)
    {
        List<ListView> lists = [];
        List<FigureView> figures = [];
        var shown = Hand.Find(form.ToString());
        shown?.GetAllInChildren(lists);
        shown?.GetAllInChildren(figures);
        return string.Join(
            FormText.Gap,
            (shown != null && s_LongLists.Contains(form) ? FormText.WithAllRows(shown, isWhole: false) : FormText.Of(shown, isWhole: false))
                .Split([FormText.Gap, "\n"], StringSplitOptions.None)
                .Concat(lists.Where(static list => list.Active).Select(static list => $"{list.Count} rows"))
                .Concat(
                    figures
                        .Select(static view => view.Figure)
                        .SelectMany(static figure => figure.Data.Bones.Select((_, bone) => figure.Skin.PartOf(bone, 0)?.Name))
                        .OfType<string>()
                        .Where(static part => part.StartsWith("Cloth/", StringComparison.Ordinal))
                )
                .Order(StringComparer.Ordinal)
        );
    }

    // With what is there several times.
    private static Dictionary<string, string[]> Belongings() =>
        s_Chosen
            .SelectMany(static each => each.Belongings)
            .ToDictionary(
                static each => each.Name,
                static each =>
                    each.State()
                        .Cast<object>()
                        .CountBy(static one => one.ToString()!)
                        .Select(static one => one.Value == 1 ? one.Key : $"{one.Key} x{one.Value}")
                        .ToArray()
            );
}
