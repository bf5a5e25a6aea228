/*
 * Compares which buttons can be touched on a map before and after forms, trips and visits. The
 * first Look at a frame stores its buttons in m_Seen; each later Look notes in m_Faults what has
 * gone missing, and the tests fail only at the end with the whole list. OpenAll takes its
 * entrances from m_Seen, so a Look has to come before it on each map. Go, Visit and GoHome change
 * the map and wait until it can be used.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Nobody gets stuck: whatever could be touched around a map can be touched again after each form and after each way to another map.</summary>
public sealed class ThereAndBackTest : PlayTest
{
    private const int c_Neighbour = 900001, c_Lantern = 580001, c_Stage = 101, c_Patience = 180, c_Pages = 6, c_Layers = 30;

    // Where somebody's card is found.
    private static readonly (UIFormId Form, string Card)[] s_Cards =
    [
        (UIFormId.FriendsForm, "PlayerHead"), (UIFormId.RankForm, "Top1"), (UIFormId.ChatForm, "leftHead"), (UIFormId.LanternInfoForm, "PlayerHead"),
        (UIFormId.SocialClubListForm, "SocialClubMemberHolder"), (UIFormId.SocialTradeVisitorForm, "PlayerHead"), (UIFormId.ClubCompeteMemberForm, "SocialClubMemberHolder"),
        (UIFormId.ShareToChatForm, "PlayerHead")
    ];

    /// <summary>
    /// By the name of the frame, the paths that could be touched at the first Look. Later looks
    /// don't change them, so losses can't creep in step by step.
    /// </summary>
    private readonly Dictionary<string, HashSet<string>> m_Seen = [];
    private readonly List<string> m_Faults = [];

    [Theory]
    [InlineData(15)]
    [InlineData(30)]
    [InlineData(40)]
    public void Every_entrance_opens_twice_and_every_map_is_left_and_found_again(int level)
    {
        EnterAfter(player =>
        {
            Furnished.Garden(player, level);
            player.Of<LanternsData>().Made.Add(c_Lantern);
            (player.Of<StagesData>().IsOpen, player[CurrencyType.StageTicket]) = (true, StageRules.Tickets);
        });
        Hand.CloseForms();
        Look("at first");
        OpenAll();
        Look("after all forms");
        // The form lets the map be seen while the lantern rises.
        Hand.Tap("Lantern/BtnEntrance");
        Hand.Tap("lanternInput");
        Hand.Type("A second chair");
        Hand.Tap("ExileBtn");
        Hand.WaitFor("its way", static () => !GameEntry.UI.HasUIForm(UIFormId.LanternForm));
        OpenTwice("Lantern/BtnEntrance");
        Look("after a lantern");
        // The first round stores what Cloudrow offers and opens its forms; the second has
        // something to compare with.
        for (int time = 0; time < 2; time++)
        {
            Go("OperateMap", MapMgr.HomeMapId);
            Look("on Cloudrow");
            if (time == 0)
            {
                OpenAll();
                Look("after all forms on Cloudrow");
            }
            Go("MainMap", MapMgr.MergeMapId);
            Look("back from Cloudrow");
        }
        if (FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Stage))
        {
            var elves = ElfMgr.Instance.AllElfDic.Values.Where(static elf => elf.CanGoStageLevel).Take(GameEntry.ConfigTable.Tables.DTStageList[c_Stage].ElfCount);
            StageChapterMgr.Instance.C_STAGE_MAP(c_Stage, [.. elves.Select(static elf => elf.ElfServerId)]);
            new StagePlayer(Hand).WaitForBoard();
            Hand.Tap("BtnBackHome");
            Hand.Tap("BtnConfirm");
            Hand.WaitFor("the small world", static () => GameEntry.UI.HasUIForm(UIFormId.LevelLeaveForm));
            Hand.WaitForIsland();
            Hand.CloseForms();
            Look("back from a stage");
        }
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_visits_somebody_from_any_card_sees_the_island_and_finds_home()
    {
        EnterAfter(static player => Furnished.Street(player, 2));
        Hand.CloseForms();
        // Cards with sample names lead to real neighbours.
        HasSamples = true;
        Array.ForEach([c_Neighbour, c_Neighbour + 1], static id => FriendManager.Instance.C_FRIEND_APPLY($"{id}"));
        Hand.WaitFor("two friends", static () => FriendManager.Instance.FriendsCount == 2);
        Look("at first");
        foreach (var (form, card) in s_Cards)
        {
            Hand.Open(form);
            Hand.Tap(card);
            Visit(MapMgr.MergeMapId);
            Look($"on the island found in {form}");
            GoHome();
            // The form that led to the visit must come back by itself, active and with at least
            // one button that can be touched. Testing for ActiveSelf alone would let a covered
            // form pass.
            if (GameEntry.UI.GetUIForm(form) is not { ActiveSelf: true } opened || !IsTouchable(opened))
            {
                m_Faults.Add($"{form} isn't there again");
            }
            Hand.CloseForms();
            Look($"back from the island found in {form}");
        }

        // The purse leads nowhere from there, and another card in the street above to the next island.
        FriendManager.Instance.VisitFriendMap(c_Neighbour, []);
        WaitThere(MapMgr.MergeMapId);
        foreach (string button in (string[])["PlayerHead", "m_GiftBtn", "BtnCurrency"])
        {
            Hand.Tap(button);
            Hand.Wait(0.5f);
        }
        // Asked anew each time, because closing one form can bring up another.
        while (Over.LastOrDefault() is { } form)
        {
            form.Close();
            Hand.Wait(0.3f);
        }
        Look("on the island after a look for diamonds");
        Hand.Tap("SwichFriendMap_Home");
        WaitThere(MapMgr.HomeMapId);
        GameEntry.UI.OpenUIForm(UIFormId.FriendTreeFriendForm, FriendManager.Instance.FriendFestiveInfo);
        Hand.Tap("All notes");
        Hand.Tap("PlayerHead");
        Visit(MapMgr.HomeMapId);
        GoHome();
        Hand.CloseForms();
        Assert.Equal(MapMgr.MergeMapId, MapMgr.Instance.MapId);
        Look("back from the last island");
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
        Assert.Empty(Errors);
    }

    private void Visit(int map)
    {
        Hand.Tap("FriendInfoForm/Place/Sheet/Actions/m_VisitBtn");
        WaitThere(map);
    }

    /// <summary>
    /// The map's data can be complete while the transition form still covers it, so a tap is worth
    /// something only when that form has gone as well.
    /// </summary>
    private void WaitThere(int map) => Hand.WaitFor("the other island", () => MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true } maps && maps.MapId == map
        && GameEntry.UI.HasUIForm(UIFormId.FriendMapForm) && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm));

    private void GoHome()
    {
        Hand.Tap("BackSelfMap");
        Hand.WaitFor("the way home", static () => MapMgr.Instance is { isFriendMap: false, MapDataLoadComplete: true } && !FriendManager.Instance.isFriendVisiting
            && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm));
    }

    /// <summary>
    /// Also the key into m_Seen. All foreign islands share one name, so each of them must offer
    /// what the first one did.
    /// </summary>
    private static string Frame => MapMgr.Instance.isFriendMap ? nameof(FriendMapForm) : MapMgr.Instance.MapDef!.MainForm.ToString();

    /// <summary>
    /// Default comes before Dialog, so the last one is a dialog if any is open; whoever closes from
    /// the end starts there.
    /// </summary>
    private static IEnumerable<UGuiForm> Over => new[] { UIGroupId.Default, UIGroupId.Dialog }.SelectMany(static id => GameEntry.UI.GetUIGroup(id).Forms).OfType<UGuiForm>()
        .Where(static form => form.Name != Frame && form.ActiveSelf);

    private void Go(string entrance, int map)
    {
        Hand.Tap($"{entrance}/BtnEntrance");
        Hand.WaitFor($"map {map}", () => MapMgr.Instance.MapId == map);
        Hand.WaitForMap();
        Hand.CloseForms();
    }

    /// <summary>
    /// The paths come from the first Look at this frame, and without one the lookup throws.
    /// </summary>
    private void OpenAll()
    {
        foreach (string entrance in m_Seen[Frame].Where(static path => path.EndsWith("/BtnEntrance", StringComparison.Ordinal) && !path.Contains("m_RightDowmBtnGroup")).ToArray())
        {
            OpenTwice(entrance);
        }
    }

    /// <summary>
    /// The second round finds entrances that work only once. Each gets up to 180 frames to answer,
    /// and then everything above the frame is closed before the next tap.
    /// </summary>
    private void OpenTwice(string entrance)
    {
        for (int time = 1; time <= 2; time++)
        {
            Hand.Tap(entrance);
            for (int frame = 0; frame < c_Patience && !HasAnswered; frame++)
            {
                Hand.Frame();
            }
            if (!HasAnswered)
            {
                m_Faults.Add($"{entrance} shows nothing that can be touched when it is tapped for the {time}. time");
            }
            // Closing can uncover or open another form, so it goes on until none is left. The
            // limit of 30 ends it when a form won't go, which is then noted as a fault.
            for (int form = 0; form < c_Layers && Over.Any(); form++)
            {
                Over.Last().Close();
                Hand.Wait(0.1f);
            }
            m_Faults.AddRange(Over.Select(form => $"{form.Name} can't be closed"));
        }
    }

    // By a form, or by a word about what is missing.
    private static bool HasAnswered => Over.Any(static form => IsTouchable(form)) || Vantry.Workbench.Hand.Find("Toast") != null;

    private static bool IsTouchable(UGuiForm form) => Below(form).Any(Vantry.Workbench.Hand.IsOpen);

    private static List<Button> Below(UINode node)
    {
        List<Button> buttons = [];
        node.GetAllBelow(buttons);
        return buttons;
    }

    // What was there before must be there again.
    private void Look(string when)
    {
        // A click mask or a toast from the step before could cover buttons and make them look
        // lost.
        Hand.WaitFor("the frame", static () => Vantry.Workbench.Hand.Find(Frame) != null && Vantry.Workbench.Hand.Find("m_ClickMask") == null && Vantry.Workbench.Hand.Find("Toast") == null);
        Hand.Wait(1);
        var now = Touchable();
        if (m_Seen.TryAdd(Frame, now))
        {
            return;
        }
        // Only losses count: with A and B at first and B and C now, A is reported and C is
        // ignored.
        m_Faults.AddRange(m_Seen[Frame].Except(now).Select(gone => $"{when} nobody can touch {gone}"));
    }

    // With all that lies behind the dots.
    private HashSet<string> Touchable()
    {
        var few = Now();
        HashSet<string> all = [.. few];
        foreach (var more in Below(Vantry.Workbench.Hand.Find(Frame)!).Where(static button => button.Name == "BtnMore"))
        {
            // Each tap turns a page. With A on the first page and B on the second, the second tap
            // shows A again, the set equals the first one and the loop ends with both collected
            // and the first page back in view. Six taps are the limit if it never comes round.
            for (int page = 0; page < c_Pages && Vantry.Workbench.Hand.IsOpen(more); page++)
            {
                Hand.TapAt(Vantry.Workbench.Hand.PlaceOf(more));
                Hand.Wait(0.4f);
                var shown = Now();
                all.UnionWith(shown);
                if (shown.SetEquals(few))
                {
                    break;
                }
            }
        }
        return all;
    }

    private static HashSet<string> Now()
    {
        // Lays the buttons out first, so that they are judged by their present places.
        LayoutBox.Refresh(Roots.UI);
        var frame = Vantry.Workbench.Hand.Find(Frame)!;
        // Cuts off the frame's own path and the slash: with the frame at "UI/Main",
        // "UI/Main/Shop/BtnEntrance" becomes "Shop/BtnEntrance", which OpenTwice can tap.
        return [.. Below(frame).Where(Vantry.Workbench.Hand.IsOpen).Select(button => button.FullPath[(frame.FullPath.Length + 1)..])];
    }
}
