/*
 * Checks by the motion of a thing's picture whether it rests, works or is full, and that a toy
 * keeps time with the elf at it. The states are set up on the server before the island is entered.
 * Watch then runs frame by frame, follows a point on each figure through TopOf, returns the share
 * of frames in which it moved, and fails on any jump. The tests compare these shares after the map
 * is left, after a drag, under a padlock and after a product is taken.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Whether a thing rests, works or is full is seen from how its picture moves. It never jumps.</summary>
public sealed class ThingAnimationTest : PlayTest
{
    /// <summary>
    /// Given to the machines as their time for one pearl, and later skipped on the clock to make
    /// exactly one more.
    /// </summary>
    private const int c_SecondsPerPearl = 240;
    /// <summary>
    /// The farthest the watched point may go in one frame. Watch checks it for every thing in every
    /// frame.
    /// </summary>
    private const float c_MaxStep = 1.5f;

    /// <summary>
    /// The toy test needs this, since it takes the first of the player's elves.
    /// </summary>
    protected override bool HasElves => true;

    [Fact]
    public void A_machine_shows_whether_it_rests_works_or_is_full()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Data.Level = Levels.Of(GameFunctionType.OperateMap);
            player.Island.Create(ThingId.Picker, At(-16, 12));
            // Two machines began 10 seconds ago and are far from their first pearl at 240 seconds.
            // The third began a day ago, time for 360 pearls, and stands for the full one.
            foreach (var (x, y, since) in (ReadOnlySpan<(int, int, int)>)[(-14, 12, 10), (-12, 12, 10), (-14, 14, Vantry.Server.World.Day)])
            {
                var machine = player.Island.Create(ThingId.Picker, At(x, y));
                machine.MasterConfigId = ThingId.Shell;
                machine.BreedCd = c_SecondsPerPearl;
                machine.AutoStartTime = Vantry.Server.World.Now - since;
            }
        });
        ExpectStates();
        // Both began at the same moment, yet they must not move in step.
        Assert.NotEqual(MoverAt(-14, 12).Current!.TrackTime, MoverAt(-12, 12).Current!.TrackTime, 0.001);

        // Leaves the island and comes back, since the states must also be right on a board that is
        // built anew.
        Hand.GoTo(Map.Cloudrow);
        Hand.GoTo(Map.Island);
        ExpectStates();

        // Neither a finger nor a padlock stops it.
        var working = ItemAt(-14, 12)!;
        Hand.DragAndHold(ScreenPointOf(-14, 12), ScreenPointOf(-15, 13));
        // Watched while the machine still hangs at the finger, before the drag goes on.
        Assert.InRange(Watch(2, working)[0], 0.9f, 1);
        Hand.Drag(ScreenPointOf(-15, 13), ScreenPointOf(-16, 14));
        working.Entity!.AsMergeItem!.SetLock(true);
        Assert.InRange(Watch(2, working)[0], 0.9f, 1);

        ((AutoMachineEntity)ItemAt(-14, 14)!.Entity!).CreateRandomOne();
        Hand.WaitFor("room in the full one", static () => MoverAt(-14, 14).Current!.Name == "Work");
        // One pearl was taken out, so one span of 240 seconds is enough to fill the machine again.
        WallClock.Skip(TimeSpan.FromSeconds(c_SecondsPerPearl));
        Hand.WaitFor("a full one", static () => MoverAt(-14, 14).Current!.Name == "Full");
        Assert.Empty(Errors);

        void ExpectStates()
        {
            Hand.Wait(1);
            // The shares come back in the order of the arguments: resting, working, working, full.
            float[] shares = Watch(8, ItemAt(-16, 12)!, ItemAt(-14, 12)!, ItemAt(-12, 12)!, ItemAt(-14, 14)!);
            Assert.Equal(0, shares[0]);
            Assert.InRange(shares[1], 0.9f, 1);
            Assert.InRange(shares[2], 0.9f, 1);
            // A full machine stirs only now and then: of the 480 frames in 8 seconds, between 24
            // and 72.
            Assert.InRange(shares[3], 0.05f, 0.15f);
        }
    }

    [Theory]
    [InlineData(250201)]
    [InlineData(500101)]
    [InlineData(500401)]
    public void A_toy_moves_with_the_elf_that_plays_there(int toy)
    {
        EnterIslandAfter(player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, At(-12, 12));
            // The elf must be interacting and the toy must name that elf. Both are set, so that
            // the server's picture of them agrees.
            player.Data.Elfs[0].Action = Vantry.Server.Elves.Interacting;
            var item = player.Island.Create(toy, At(-16, 12));
            item.InteractElfId = player.Data.Elfs[0].ElfId;
            item.InteractStartTime = Vantry.Server.World.Now;
            item.InteractItemCount = 1;
        });
        var thing = ItemAt(-16, 12)!;
        var entity = thing.Entity!;
        Hand.WaitFor("the elf", () => entity.InteractiveProduceWorker != null);
        ExpectPlay();
        // Its last product is taken, and the carps leap over it.
        entity.AsMergeItem!.TryClickGeneration(isDoubleClick: false, isCanContinue: false);
        // There was one product. The tap takes it only from a toy that has products to give; from
        // others the count stays at 1.
        Assert.Equal(thing.ItemDef.HaveInteractiveProduce ? 0 : 1, thing.Info.RemainingInteractStorageCount);
        thing.StarUp?.PlayInteractiveAnim();
        ExpectPlay();

        // Without the elf the toy has to stand quite still, not merely move less.
        entity.RemoveProductInteractiveWorker(true);
        Hand.Wait(0.3f);
        Assert.Equal(0, Watch(2, thing)[0]);
        Assert.Empty(Errors);

        void ExpectPlay()
        {
            Hand.Wait(1.2f);
            // Twenty short looks of 12 frames each, so that a pause or a drift from the elf is
            // noticed at any point of the play.
            for (int i = 0; i < 20; i++)
            {
                Assert.InRange(Watch(0.2f, thing)[0], 0.9f, 1);
                var elf = entity.InteractiveProduceWorker!.SpineAnim.skeletonAnimation!.Figure.Current!;
                // Both animations must be at the same time within 0.05, or the elf would be seen
                // moving apart from its toy.
                Assert.Equal(elf.TrackTime, MoverAt(-16, 12).Current!.TrackTime, 0.05);
            }
        }
    }

    /// <summary>Returns in which part of the time each thing moves.</summary>
    private float[] Watch(float seconds, params ItemCtrl[] things)
    {
        // Counts 60 frames to the second, so 2 seconds are 120 frames.
        int frames = (int)(seconds * 60);
        int[] moves = new int[things.Length];
        var before = things.Select(TopOf).ToArray();
        for (int frame = 0; frame < frames; frame++)
        {
            Hand.RunFrame();
            for (int i = 0; i < things.Length; i++)
            {
                var top = TopOf(things[i]);
                float step = Vector2.Distance(before[i], top);
                Assert.InRange(step, 0, c_MaxStep);
                // Even the smallest step counts as moving. A thing at rest must therefore keep its
                // point exactly.
                moves[i] += step > 0 ? 1 : 0;
                before[i] = top;
            }
        }

        // The cast keeps the fraction: 108 moving frames of 120 give 0.9, where whole numbers
        // would give 0.
        return [.. moves.Select(count => count / (float)frames)];
    }

    // Where the figure carries a point 100 pixels above the foot.
    private static Vector2 TopOf(ItemCtrl thing) => Vector2.Transform(new Vector2(0, -100), MoverOf(thing).GetFirstJoint());

    private static Figure MoverAt(int x, int y) => MoverOf(ItemAt(x, y)!);

    private static Figure MoverOf(ItemCtrl thing) => ((SpriteNode)thing.Entity!.AnimComponent.AnimTarget.Find("Body")!).Mover!;

    private static CommonMap.COORD At(int x, int y) => new() { X = x, Y = y };

    private static void Clear(Vantry.Server.Player player)
    {
        // Runs over a copy, because Remove changes the collection.
        foreach (var item in player.Island.Items.ToArray())
        {
            player.Island.Remove(item);
        }
    }
}
