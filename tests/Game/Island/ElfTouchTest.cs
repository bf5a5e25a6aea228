/*
 * Plays the island with simulated taps and drags and checks how elves answer: which work they
 * take, what a finger picks, how they build, merge and wake. Each test enters through
 * EnterOnlyWith, which empties the island, puts an elf house at (-14, 12) and lets the test add
 * its own things. From there a test acts through Hand, the client's managers or the elf entities
 * themselves. Results arrive over later frames, so a test mostly waits with Hand.WaitFor for a
 * state before it asserts. Elves also stroll by themselves, which is why ToIdle comes before an
 * elf is placed by hand.
 */
using System.Numerics;
using CommonMap;
using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>What the player lets elves do, tap by tap.</summary>
public sealed class ElfTouchTest : PlayTest
{
    private const int c_Flowerpot = 300101;
    private const int c_Site = 220901;
    private const int c_Dice = 330201;

    protected override bool HasElves => true;

    /// <summary>
    /// Runs as one long story on a single island, so the order matters: the item counts of later
    /// steps (one bow, one coin, then one and two dice) build on what earlier steps left behind.
    /// </summary>
    [Fact]
    public void They_tend_flowerpots_and_play_until_they_are_sent_away()
    {
        EnterOnlyWith(static player =>
        {
            // At 8 the pot lacks 2 until it gives its bow; the sum after the bow depends on that
            // difference.
            player.Island.Create(c_Flowerpot, new COORD { X = -12, Y = 12 }).CultivateValue = 8;
            player.Island.Create(ThingId.Rope, new COORD { X = -16, Y = 13 });
            player.Island.Create(ThingId.Shell, new COORD { X = -12, Y = 14 }).HarvestResidueCount = 1;
        });
        // Read before the first tap, because the check below counts all strength spent from here
        // on. If 5 were spent, 2 would have finished the bow and CurrCultivateValue would have to
        // be 3.
        int strength = Strength();
        TapUntilSomebodyComes(-12, 12);
        Hand.WaitFor("a bow", static () => ItemMgr.Instance.GetItemCount(ThingId.Bow) == 1);
        // It took the two that were missing, and what was done since then is for the next one.
        Assert.Equal(strength - Strength() - 2, ItemAt(-12, 12)!.Info.CurrCultivateValue);

        // The last one is picked too.
        TapUntilSomebodyComes(-12, 14);
        // Both halves are needed: the coin has to exist, and the cell must have lost its shell. An
        // empty cell gives null here, which differs from ThingId.Shell and so passes as well.
        Hand.WaitFor(
            "a coin",
            static () => ItemAt(-12, 14)?.Info.DefId != ThingId.Shell && ItemMgr.Instance.GetItemCount(ThingId.Coin) == 1
        );

        TapUntilSomebodyComes(-16, 13);
        // The same item object is kept to the end, where it is compared with what lies at (-16,
        // 13) to show that the rope was neither moved nor replaced.
        var rope = ItemAt(-16, 13)!;
        Hand.WaitFor("somebody who plays", () => rope.Entity!.InteractiveProduceWorker != null);
        // Whoever reaches for the elf takes both.
        Hand.WaitFor(
            "both",
            () =>
                rope.Entity!.InteractiveProduceWorker is { } elf
                && (
                    EntityUnder(Camera.Main.WorldToScreen(elf.Node.Position.ToVector2() + new Vector2(0, 2.4f))) as BoardItemInteractive
                )?.Owner == rope.Entity
        );
        // Production runs on the clock, so the clock is moved on instead of waiting. The storage
        // count then goes to 1, back to 0 when a tap collects it, and to 1 again after the next
        // skip.
        WallClock.Skip(TimeSpan.FromMinutes(10));
        Hand.WaitFor("what comes of it", () => rope.Info.RemainingInteractStorageCount == 1);
        // Clears the selection so that the tap meets an unselected rope.
        GameEntry.GameEntityMoverManager.DeSelect();
        TapMap(ScreenPointOf(-16, 13));
        Hand.WaitFor("it on the land", static () => ItemMgr.Instance.GetItemCount(c_Dice) == 1);
        Assert.Equal(0, rope.Info.RemainingInteractStorageCount);
        WallClock.Skip(TimeSpan.FromMinutes(10));
        Hand.WaitFor("more of it", () => rope.Info.RemainingInteractStorageCount == 1);
        // Sends the elf away while one product is still stored, which sets up the next step: the
        // tap on the rope must still hand out that second one.
        TapFloatingButton("BtnCancelElfInteract");
        Hand.WaitFor("an empty rope", () => rope.Entity!.InteractiveProduceWorker == null);
        // What it has made is still there.
        GameEntry.GameEntityMoverManager.DeSelect();
        TapMap(ScreenPointOf(-16, 13));
        Hand.WaitFor("that on the land, too", static () => ItemMgr.Instance.GetItemCount(c_Dice) == 2);
        // Nothing was put at (-12, 10), so this tap must leave the rope where it is.
        TapMap(ScreenPointOf(-12, 10));
        Hand.Wait(0.5f);
        Assert.Equal(rope, ItemAt(-16, 13));
        AssertServerAgrees();
        // Checked after the server comparison, so the empty id holds for the server's record as
        // well as for the client.
        Assert.Equal("", ItemAt(-16, 13)!.Info.CurInteractElfId);
        Assert.Empty(Errors);

        static int Strength() => ElfMgr.Instance.AllElfDic.Values.Sum(static elf => elf.ElfWorkCapacityLeft);
    }

    /// <summary>However far it is from the site.</summary>
    [Fact]
    public void Who_asks_what_to_build_sees_somebody_who_can()
    {
        const int home = 250004;
        // ItemConfigId says what the site will become, here a second elf house.
        EnterOnlyWith(static player => player.Island.Create(c_Site, new COORD { X = -16, Y = 13 }).ItemConfigId = ThingId.ElfHouse);
        Hand.WaitFor("an elf", static () => ElfMgr.Instance.FindNearestFree(default) != null);
        Node site = ItemAt(-16, 13)!.Entity!.Node;
        ElfEntity[] elves = [.. GameEntry.Entity.All.OfType<ElfEntity>()];
        // Kept idle so that they stay at the place they are given next.
        Array.ForEach(elves, static elf => elf.ToIdle(60));
        // With the camera centred on the site, the screen reaches 0.5 of its width to each side,
        // so 0.7 puts the elves outside. Both fit only if the view moves between them: from the
        // middle each is 0.35 away.
        var far = new Vector3(GameEntry.CameraManager.ScreenSizeInWorldCoords.X * 0.7f, 0, 0);
        Array.ForEach(elves, elf => elf.Node.LocalPosition = site.Position + far);
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[home]);
        Hand.Wait(1);
        // One elf is enough to check, since all were put on the same spot.
        Assert.All(
            [site, elves[0].Node],
            static node => Assert.InRange(Camera.Main.WorldToScreen(node.Position.ToVector2()).X, 0, Screen.Width)
        );
    }

    /// <summary>Who is sent there, too, doesn't stay inside the one that plays.</summary>
    [Fact]
    public void A_toy_takes_one_elf()
    {
        EnterOnlyWith(static player => player.Island.Create(ThingId.Rope, new COORD { X = -16, Y = 13 }));
        // Single also proves that there is just one rope, so the item cannot be mistaken.
        var rope = ItemMgr.Instance.ItemDic.Values.Single(static item => item.Info.DefId == ThingId.Rope);
        Hand.WaitFor("two elves", static () => Elves().Length > 1);
        // Fixed once here, because a later call of Elves could list them in another order or leave
        // one out that is no longer available.
        var (first, second) = (Elves()[0], Elves()[1]);
        Carry(first);
        Hand.WaitFor("somebody who plays", () => rope.Entity!.InteractiveProduceWorker == first);
        Carry(second);
        // Taken right after the drop. Half a second later the second elf has to be elsewhere,
        // otherwise it would be standing inside the one that plays.
        var place = second.Node.Position;
        Hand.Wait(0.5f);
        Assert.NotEqual(place, second.Node.Position);
        Assert.Equal(first, rope.Entity!.InteractiveProduceWorker);
        // The server knows it, too.
        Assert.Equal(first.ElfInfo.ElfServerId, rope.Info.CurInteractElfId);
        Assert.Empty(Errors);

        static Vector2 Face(ElfEntity elf) => Camera.Main.WorldToScreen(elf.GetHarvestPos().ToVector2());
        static Vector2 Polar(float length, float angle) => length * new Vector2(MathF.Cos(angle), MathF.Sin(angle));
        static ElfEntity[] Elves() => [.. GameEntry.Entity.All.OfType<ElfEntity>().Where(static elf => elf.Available)];

        // Drags an elf by its face onto the rope. Other elves or the rope itself may cover the
        // face, so the elf is moved around the rope until a touch there would really reach it.
        void Carry(ElfEntity elf)
        {
            GameEntry.CameraManager.SetCenterAt(rope.Entity!.Node.Position.ToVector2());
            // Counts the tries. Each one turns 0.7 radians further on a circle of radius 4: first
            // (4, 0), then about (3.06, 2.58). Nine steps make 6.3, slightly more than a full
            // turn, so a second round tries slightly different places.
            int step = 0;
            Hand.WaitFor(
                "nobody before it",
                () =>
                {
                    // Somewhere around the toy.
                    elf.ToIdle(60);
                    elf.Node.LocalPosition = rope.Entity!.Node.LocalPosition + new Vector3(Polar(4, step++ * 0.7f), 0);
                    return EntityUnder(Face(elf)) == elf.InteractiveComponent;
                }
            );
            Hand.Drag(Face(elf), Hand.WaitForTouchPoint(rope), 0.3f);
        }
    }

    /// <summary>
    /// Covers a merge that takes the builder away twice: once with the player watching, once with
    /// the player on another map. Both times the site has to find a new builder without being
    /// asked.
    /// </summary>
    [Fact]
    public void Somebody_else_builds_on_when_the_builder_merges()
    {
        const int plot = 220901;
        EnterOnlyWith(static player =>
        {
            player.Data.Level = 12;
            player.Data.Elfs.Clear();
            // Seven are enough for two merges of three: each takes three and gives one, so the
            // count goes from 7 to 5 and then to 3, the numbers awaited below.
            player.Give(Elf.Petalpip, 7, new RESOURCE());
            player.Island.Create(plot, new COORD { X = -12, Y = 12 }).ItemConfigId = ThingId.ElfHouse;
            player.Island.Create(plot, new COORD { X = -16, Y = 12 }).ItemConfigId = ThingId.ElfHouse;
        });
        string first = Begin(-12);
        ElfMgr.Instance.NotifyELF_MERGE(3, Elf.Petalpip, first);
        // The first builder may still be at the site when this is first checked, so any builder is
        // not enough; it has to be a different one.
        Hand.WaitFor("another", () => Builder(-12) is { } next && next != first);
        Hand.WaitFor("the end of the show", static () => ElfMgr.Instance.AllElfDic.Count == 5);

        first = Begin(-16);
        // Leaves before the merge is announced, so that it plays out while the island is not
        // shown. The search for a new builder is then checked only after the return.
        Hand.GoTo(Map.Cloudrow);
        ElfMgr.Instance.NotifyELF_MERGE(3, Elf.Petalpip, first);
        Hand.WaitFor("the end of the show there", static () => ElfMgr.Instance.AllElfDic.Count == 3);
        Hand.GoTo(Map.Island);
        Hand.WaitFor("another here", () => Builder(-16) != null);

        // Gives the server id of the available elf ordered to the site at (x, 12), or null. The
        // pattern on OrderedWork keeps idle elves out: without it, their null would equal the null
        // of a missing entity.
        static string? Builder(int x) =>
            GameEntry
                .Entity.All.OfType<ElfEntity>()
                .FirstOrDefault(elf => elf.Available && elf.OrderedWork is { } site && site == ItemAt(x, 12)?.Entity)
                ?.ElfInfo.ElfServerId;

        // Orders a build as if the player had tapped, and returns the id of whoever took it, which
        // the caller then hands to the merge.
        string Begin(int x)
        {
            ElfMgr.Instance.FindElfGoWork_Build(ItemAt(x, 12)!.Entity!, isPlayerClick: true);
            Hand.WaitFor("a builder", () => Builder(x) != null);
            return Builder(x)!;
        }
    }

    /// <summary>
    /// A merge takes a builder while the limit of two workers is in force. The search for a
    /// replacement starts by itself, so it must not raise a toast that only a player's own request
    /// would deserve.
    /// </summary>
    [Fact]
    public void Nobody_says_unasked_that_all_others_are_busy()
    {
        const int plot = 220901;
        const int budBaby = 100101;
        EnterOnlyWith(static player =>
        {
            player.Data.Elfs.Clear();
            player.Give(Elf.Petalpip, 3, new RESOURCE());
            Vantry.Server.Elves.Add(player, budBaby, new RESOURCE());
            player.Island.Create(plot, new COORD { X = -12, Y = 12 }).ItemConfigId = ThingId.ElfHouse;
            player.Island.Create(plot, new COORD { X = -16, Y = 12 }).ItemConfigId = ThingId.ElfHouse;
        });
        // The setting alone is followed by an explicit check, so that the limit applies before
        // anyone is sent to work.
        SettingManager.Elf_LimitCountSetting = 2;
        ElfMgr.Instance.ElfWorkerLimitCheck();
        ElfEntity[] elves = [];
        // OfType drops the elves that have no entity yet, so a length of 4 means that the three
        // Petalpips and the other one have all appeared.
        Hand.WaitFor(
            "all",
            () => (elves = [.. ElfMgr.Instance.AllElfDic.Keys.Select(ElfMgr.Instance.GetElfEntity).OfType<ElfEntity>()]).Length == 4
        );
        // The elf that is not part of the merge gets the other site first. With the builder below,
        // that makes two at work, which is the limit.
        Assert.True(
            elves
                .First(static elf => elf.ElfInfo.DRElf.ID == budBaby)
                .CheckInteractiveAction(ItemAt(-16, 12)!.Entity, ElfWorkingMode.Manual, isManualClick: false)
        );
        var builder = elves.First(static elf => elf.ElfInfo.DRElf.ID == Elf.Petalpip);
        Assert.True(builder.CheckInteractiveAction(ItemAt(-12, 12)!.Entity, ElfWorkingMode.Manual, isManualClick: false));
        ElfMgr.Instance.NotifyELF_MERGE(3, Elf.Petalpip, builder.ElfInfo.ElfServerId);
        Hand.WaitFor("their merge", () => !builder.Available);
        // Leaves time for a toast to show up; looking at once could miss it.
        Hand.Wait(0.3f);
        Assert.Null(Hand.Find("Toast"));
        // Three of the four merge into one, which leaves 2.
        Hand.WaitFor("the end of the show", static () => ElfMgr.Instance.AllElfDic.Count == 2);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Here the player does ask, and the only elf is free but does not do this work. The message
    /// has to name that reason and not claim that everybody is busy.
    /// </summary>
    [Fact]
    public void Free_elves_who_dont_care_for_a_work_arent_called_busy()
    {
        const int budBaby = 100101;
        EnterOnlyWith(static player =>
        {
            player.Data.Elfs.Clear();
            Vantry.Server.Elves.Add(player, budBaby, new RESOURCE());
            player.Island.Create(c_Flowerpot, new COORD { X = -12, Y = 12 });
        });
        ElfMgr.Instance.FindElfGoWork_Cultivate(ItemAt(-12, 12)!.Entity!, isPlayerClick: true);
        Hand.WaitForNode(Texts.Get("Tips/NotTheirWork"));
    }

    [Fact]
    public void A_finger_takes_the_elf_or_the_thing_that_is_before_the_other()
    {
        const int lobster = 210105;
        const int pine = 210706;
        EnterOnlyWith(static player =>
        {
            player.Island.Create(lobster, new COORD { X = -12, Y = 12 });
            player.Island.Create(pine, new COORD { X = -12, Y = 13 });
        });
        var elf = WaitForElf();
        elf.ToIdle(60);
        // Offsets from the elf's position: the chest is low enough to overlap a thing on the same
        // tile, the face is above it.
        var chest = new Vector2(0, 1);
        var face = new Vector2(0, 2.4f);

        // On the lobster's own tile the touch is shared: the chest gives the lobster, the face the
        // elf.
        elf.Node.LocalPosition = GameUtility.GetTileV3PosByCoord(-12, 12);
        Assert.Equal(ItemAt(-12, 12)!.Entity, (Below(chest) as BoardItemInteractive)?.Owner);
        Assert.Equal(elf.InteractiveComponent, Below(face));
        // One unit further down the elf stands in front, and the same chest point now belongs to
        // it.
        elf.Node.LocalPosition -= new Vector3(0, 1, 0);
        Assert.Equal(elf.InteractiveComponent, Below(chest));
        elf.Node.LocalPosition = GameUtility.GetTileV3PosByCoord(-15, 11);
        Assert.Equal(elf.InteractiveComponent, Below(chest));

        // Whoever walks has just left the place that the finger set out for.
        var beside = face + new Vector2(2.5f, 0);
        // The control for the next check: 2.5 to the side of an idle elf is too far to hit it.
        // Only walking widens the reach, and no frame runs in between, so the elf has not moved
        // there itself.
        Assert.NotEqual(elf.InteractiveComponent, Below(beside));
        elf.ToMove_PutHarvest(TileMgr.Instance.GetMetaTile(-16, 13, 1, 1)!);
        Assert.Equal(elf.InteractiveComponent, Below(beside));
        elf.ToIdle(60);

        // Whoever works leaves the things behind to the finger.
        TapUntilSomebodyComes(-12, 12);
        // Replaces elf with whoever is working. Below reads that variable when it is called, so
        // the last check looks at the worker and not at the elf from the beginning.
        Hand.WaitFor(
            "somebody at work",
            () =>
                (
                    elf = GameEntry
                        .Entity.All.OfType<ElfEntity>()
                        .FirstOrDefault(static each => each is { Available: true, IsElfWorkState: true })
                ) != null
        );
        Assert.Equal(ItemAt(-12, 13)!.Entity, (Below(face) as BoardItemInteractive)?.Owner);

        EntityInteractive? Below(Vector2 part)
        {
            var place = Camera.Main.WorldToScreen(elf.Node.Position.ToVector2() + part);
            return GameEntry.InputManager.GetObjectUnderScreenPoint((int)place.X, (int)place.Y);
        }
    }

    /// <summary>
    /// Drops an elf on three places: on the upper part of a thing that wants work, on ground where
    /// nothing was put, and on a thing that elves do not care for.
    /// </summary>
    [Fact]
    public void One_that_is_carried_works_at_what_is_painted_under_the_finger()
    {
        const int lobster = 210105;
        const int star = 211101;
        EnterOnlyWith(static player =>
        {
            player.Island.Create(lobster, new COORD { X = -12, Y = 12 });
            player.Island.Create(star, new COORD { X = -16, Y = 13 });
        });
        var elf = WaitForElf();
        var thing = ItemAt(-12, 12)!.Entity!;
        // Between its claws.
        var top = thing.Node.LocalPosition.ToVector2() + new Vector2(0, 2);
        // Makes sure the point is a real test: it lies over another tile, so a search by tile
        // alone would miss the lobster.
        Assert.NotEqual((-12, 12), GameUtility.GetCoordByTilePos(top));

        Carry(Camera.Main.WorldToScreen(top));
        Hand.WaitFor("the hint", static () => GameEntry.Entity.All.OfType<UIInteractiveEntity>().Any(static each => each.Available));
        LetGo(Camera.Main.WorldToScreen(top));
        Assert.Equal(thing, elf.OrderedWork);

        Carry(ScreenPointOf(-15, 10));
        LetGo(ScreenPointOf(-15, 10));
        Assert.False(elf.IsWorking);

        Carry(ScreenPointOf(-16, 13));
        LetGo(ScreenPointOf(-16, 13));
        Assert.False(elf.IsWorking);
        Hand.WaitForNode(Texts.Get("UI/ElfInteract/NotInterested"));
        Assert.Empty(Errors);

        // Starts from the same free tile each time and leaves the finger down, so that the caller
        // can look at the hint before LetGo. ToIdle comes first so that the earlier drop does not
        // count in the next IsWorking check.
        void Carry(Vector2 to)
        {
            elf.ToIdle(60);
            elf.Node.LocalPosition = TileMgr.Instance.GetTile(-14, 10)!.Pos;
            Hand.Wait(0.5f);
            Hand.DragAndHold(Camera.Main.WorldToScreen(elf.GetHarvestPos().ToVector2()), to);
            Hand.RunFrame();
        }

        void LetGo(Vector2 place)
        {
            Input.Release(0, place);
            // The release is only handled when frames run, so the caller may assert right after
            // this method.
            Hand.RunFrame();
            Hand.RunFrame();
        }
    }

    [Fact]
    public void One_that_is_tapped_tells_of_itself_leads_to_its_kind_and_merges()
    {
        EnterOnlyWith(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Favor);
            // A capacity of 4 marks the new elf: it is found by that number below, and the panel
            // shows it as 4/10.
            Vantry.Server.Elves.Add(player, Elf.Petalpip, new RESOURCE()).Capacity = 4;
        });
        ElfEntity? elf = null;
        Hand.WaitFor(
            "the new one",
            () =>
                (
                    elf = ElfMgr
                        .Instance.AllElfDic.Values.Where(static each => each.ElfWorkCapacityLeft == 4)
                        .Select(static each => ElfMgr.Instance.GetElfEntity(each.ElfServerId))
                        .FirstOrDefault()
                ) != null
        );
        Select();
        Assert.Equal(
            "[Slot] | ! | <Common/t_pj_1> | [BtnExplain] | Petalpip Level 1"
                + " | <Item/Currency/6> | [BtnExplain] | 10 | <MainUI/main_wpxx_bq_icon_3> | [BtnExplain] | 4/10"
                + " | [m_InfoBarPanel_ElfDetailFeaturesBtn_Obj] | <MainUI/Function/ElfList> | [m_InfoBarPanel_IllustratedFeaturesBtn_Obj] | <MainUI/Function/Illustrated>"
                + " | Greets every flower by the wrong name. | [m_InfoBarPanel_MergeBtn_Obj] | Merge 3",
            FormText.Of(Hand.Find("m_InfoBarPanelTrans"))
        );
        Hand.Tap("m_InfoBarPanel_ElfDetailFeaturesBtn_Obj");
        // Dividing by 100 drops the last two digits, which leaves the number of the kind; 100101,
        // for example, would give 1001.
        Hand.WaitFor(
            "its kind",
            static () => GameEntry.UI.HasUIForm(UIFormId.ElfDetailForm) && ElfListManager.Instance.CurrentKeyID == Elf.Petalpip / 100
        );
        Hand.CloseForms();
        Select();
        int refusals = 0;
        // Attached before the double tap, so that a refusal of either request is counted.
        GameEntry.WebSocket.Refused += () => refusals++;
        using (var proxy = ConnectThroughProxy())
        {
            // Holding back the answers lets the second tap fall before the client has heard about
            // the first. The merge must still happen once, with no request refused.
            proxy.KeepsAnswers = true;
            Hand.Tap("Merge 3");
            Hand.Tap("Merge 3");
            proxy.KeepsAnswers = false;
            Hand.Tap("BtnCard");
        }

        Hand.WaitFor("the bigger one", static () => ElfMgr.Instance.GetElfsList(Elf.Petalpip + 1).Count == 1);
        // Checked only after the bigger elf is there, when the server has answered the merge.
        Assert.Equal(0, refusals);
        Assert.Empty(ElfMgr.Instance.GetElfsList(Elf.Petalpip));
        Assert.Empty(Errors);

        // Opens the info panel of the new elf. The place is stored by the same check that finds
        // the face uncovered, so the tap goes exactly where the check looked.
        void Select()
        {
            var place = Vector2.Zero;
            Hand.WaitFor(
                "nobody before it",
                () =>
                {
                    elf!.ToIdle(60);
                    elf.Node.LocalPosition = TileMgr.Instance.GetTile(-14, 10)!.Pos;
                    place = Camera.Main.WorldToScreen(elf.GetHarvestPos().ToVector2());
                    return EntityUnder(place) == elf.InteractiveComponent;
                }
            );
            Hand.TapAt(place);
            Hand.WaitForNode("m_InfoBarPanelTrans");
            Hand.Wait(0.5f);
        }
    }

    [Fact]
    public void Sleepers_wake_for_a_bell_for_diamonds_and_for_an_advert()
    {
        EnterOnlyWith(static player =>
        {
            // Without capacity the elves sleep, which gives the three sleepers counted below.
            player.Data.Elfs.ToList().ForEach(static elf => elf.Capacity = 0);
            player.Get<Vantry.Server.ElvesData>().FreeWakes = Vantry.Server.ElfHomes.FreeWakes;
            // One bell pays for the first wake only; the second has to cost diamonds and the third
            // an advert.
            player[CurrencyType.ElfSleepSpeedUp] = 1;
        });
        var home = (ElfHouseEntity)ItemAt(-14, 12)!.Entity!;
        int diamonds = UserDataManager.Instance.GetDiamond();
        Assert.Equal(3, home.Info.ElfSleepCount);
        // Each row holds the button, its price in diamonds and how many still sleep afterwards.
        // The order counts, since left falls from 2 to 0 over the rounds.
        foreach (
            var (button, price, left) in ((string, int, int)[])[("m_BtnUseCurrency", 0, 2), ("m_BtnPurchase", 5, 1), ("m_BtnAdFree", 0, 0)]
        )
        {
            home.Event_Awaken();
            Hand.Tap(button);
            if (button == "m_BtnAdFree")
            {
                Hand.Tap("m_BtnBack");
            }

            Hand.WaitFor("somebody awake", () => home.Info.ElfSleepCount == left);
            WaitForAnswers();
            // The subtraction keeps a running total: starting from 100, the rounds would expect
            // 100, 95 and 95.
            Assert.Equal(diamonds -= price, UserDataManager.Instance.GetDiamond());
            // The next round opens the form again, so the old one must be gone and popups allowed
            // first.
            Hand.WaitFor("the island", static () => !GameEntry.UI.HasUIForm(UIFormId.ElfHouseSpeedForm) && GameEntry.UIPopupMgr.CanPopup);
        }

        Assert.Equal(
            (0, 4),
            (UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.ElfSleepSpeedUp), UserDataManager.Instance.ElfHouse_AdvCount)
        );
        Assert.All(ElfMgr.Instance.AllElfDic.Values, static elf => Assert.Equal(12, elf.ElfWorkCapacityLeft));
        Assert.Empty(Errors);
    }

    // An elf that strolls by may take a tap.
    private void TapUntilSomebodyComes(int x, int y)
    {
        // Read once, before the loop, so the item must already have its entity when this is
        // called.
        var thing = ItemAt(x, y)!.Entity;
        while (!ElfMgr.Instance.AllElfDic.Keys.Select(ElfMgr.Instance.GetElfEntity).Any(elf => elf?.OrderedWork == thing))
        {
            TapMap(ScreenPointOf(x, y));
            // Gives an elf time to take the order before the next look, which spares needless
            // taps.
            Hand.Wait(0.3f);
        }
    }

    // Nobody begins anything by himself.
    private void EnterOnlyWith(Action<Vantry.Server.Player> prepare) =>
        EnterIslandAfter(player =>
        {
            player.Data.Setting.IsAutoHarvest = 0;
            // ToList makes a copy first, because Remove changes the collection that is being
            // walked.
            player.Island.Items.ToList().ForEach(player.Island.Remove);
            player.Island.Create(ThingId.ElfHouse, new COORD { X = -14, Y = 12 });
            // Runs last, so a test can add to the emptied island or change the elves and settings
            // made before. The cell (-14, 12) is already taken by the house.
            prepare(player);
        });
}
