using System.Numerics;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>What the wind carries over the island is caught with a tap, or for an advert.</summary>
public sealed class FlotageTest : PlayTest
{
    private const int c_Lantern = 7;
    private const int c_Advert = 101;

    [Fact]
    public void What_drifts_by_is_caught_once()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 12;
            Flotages.Add(player, c_Lantern, World.Hour);
            Flotages.Add(player, c_Advert, World.Hour);
            // The wind brings no other today.
            player.Get<FlotagesData>().Adverts = 99;
            player.Get<FlotagesData>().AdvertsOn = player.Today;
        });
        int before = Gains();
        string lantern = Tap(c_Lantern);
        Hand.WaitFor("a diamond or some light", () => Gains() == before + 1);

        int diamonds = UserDataManager.Instance.GetDiamond();
        string advert = Tap(c_Advert);
        Hand.WaitFor("its form", static () => GameEntry.UI.HasUIForm(UIFormId.AdChestForm));
        Hand.Wait(0.7f);
        Assert.True(Find(c_Advert)!.m_IsStopMotion);
        GameEntry.UI.CloseUIForm(UIFormId.AdChestForm);
        Hand.WaitFor("it to drift on", () => !Find(c_Advert)!.m_IsStopMotion);
        // The frame of the map slides back first.
        Hand.Wait(1.2f);
        Tap(c_Advert);
        Hand.WaitForNode("BtnAd");
        Hand.Wait(0.7f);
        Hand.Tap("BtnAd");
        Hand.Tap("m_BtnBack");
        Hand.WaitFor("what it pays", () => UserDataManager.Instance.GetDiamond() == diamonds + 5);

        // Neither comes again, whatever is asked.
        EnterIsland();
        Hand.WaitFor("the weather", static () => WeatherMgr.Instance.CurrDRWeather != null);
        Hand.Wait(1);
        Assert.DoesNotContain(FlotageMgr.Instance.All, each => each.FlotageId == lantern || each.FlotageId == advert);
        // The wind brings something else.
        long next = 0;
        Hand.WaitFor(
            "when it does so",
            () => (next = FlotageMgr.Instance.NextFlotageGeneratedTime - TimeUtility.GetClientEpochTimestamp()) is >= 1 and <= 225
        );
        WallClock.Skip(TimeSpan.FromSeconds(next));
        Hand.WaitFor("the next", static () => FlotageMgr.Instance.All.Any());
        // Nobody waits for the old time after the clock was set back.
        WallClock.Skip(TimeSpan.FromHours(-2));
        Hand.WaitFor(
            "when another comes",
            static () => FlotageMgr.Instance.NextFlotageGeneratedTime - TimeUtility.GetClientEpochTimestamp() is >= 1 and <= 1800
        );
    }

    [Fact]
    public void Whoever_is_asked_to_catch_something_soon_sees_it()
    {
        const int before = 251128;
        const int hovering = 4;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 13;
            player.Get<ChapterTasksData>().Island = new TaskData { TaskId = before, Count = 99 };
        });
        Hand.WaitFor("what the wind brings", static () => FlotageMgr.Instance.All.Any());
        Assert.Null(Hovering());
        Hand.Tap("m_Bottom_MainTaskCompleteButton");
        var asked = WallClock.UtcNow;
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitFor("something over the land", static () => Hovering() != null);
        Assert.InRange((WallClock.UtcNow - asked).TotalSeconds, 0, 15);
        // If nobody catches it, another one comes.
        string first = Hovering()!.FlotageId;
        WallClock.Skip(TimeSpan.FromMinutes(1));
        Hand.WaitFor("the next", () => Hovering() is { } next && next.FlotageId != first);
        Hand.Tap("m_Bottom_MainTaskButton_Jump");
        Hand.Wait(1);
        TapDrifting(Hovering()!);
        Hand.WaitFor("the task to count it", static () => MainTaskMgr.Instance.GetTaskInfo(MapType.Merge)!.TaskCompletedNum == 1);
        Assert.Empty(Errors);

        static FlotageEntity? Hovering() => FlotageMgr.Instance.All.FirstOrDefault(static each => each.DRFlotage.FlyType == hovering);
    }

    [Fact]
    public void What_is_caught_while_the_server_tells_what_drifts_by_stays_away()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 12;
            Flotages.Add(player, c_Lantern, World.Hour);
        });
        Hand.WaitFor("a lantern", static () => Find(c_Lantern) != null);
        WaitForAnswers();
        var lantern = Find(c_Lantern)!;
        string id = lantern.FlotageId;
        FlotageMgr.Instance.NotifyServerGetFlotage();
        Assert.True(lantern.NotifyServerClickFlotage());
        WaitForAnswers();
        Assert.DoesNotContain(FlotageMgr.Instance.All, each => each.FlotageId == id);
        Assert.Empty(Errors);
    }

    [Fact]
    public void An_advert_pays_for_what_has_gone_meanwhile_and_leaves_the_next_alone()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 12;
            Flotages.Add(player, c_Advert, World.Hour);
            // The wind brings nothing else so soon.
            var data = player.Get<FlotagesData>();
            data.Adverts = 99;
            data.AdvertsOn = player.Today;
            data.Next = 0;
        });
        int diamonds = UserDataManager.Instance.GetDiamond();
        string advert = Tap(c_Advert);
        Hand.WaitForNode("BtnAd");
        Hand.Wait(0.7f);
        Hand.Tap("BtnAd");
        Hand.WaitForNode("m_BtnBack");
        var entity = Find(c_Advert);
        FlotageMgr.Instance.RemoveFlotage(advert);
        Hand.Wait(0.2f);
        FlotageMgr.Instance.CreateFlotage("next", c_Advert, 0);
        Hand.WaitFor("the next", static () => Find(c_Advert) != null);
        Assert.Same(entity, Find(c_Advert));
        // It doesn't drift away while the advert goes on.
        entity!.m_IsStopMotion = true;
        Hand.Tap("m_BtnBack");
        Hand.WaitFor("what it pays", () => UserDataManager.Instance.GetDiamond() == diamonds + 5);
        Assert.Equal(
            [("next", false)],
            FlotageMgr.Instance.All.Where(static each => each.DRFlotage.ID == c_Advert).Select(static each => (each.FlotageId, each.IsLock))
        );
    }

    [Fact]
    public void What_leaves_the_map_is_gone()
    {
        EnterIslandWith();
        FlotageMgr.Instance.CreateFlotage(
            "balloon",
            GameEntry.ConfigTable.Tables.DTFlotage.DataList.Find(static row => row.ID != Flotage.Advert)!.ID,
            0
        );
        Hand.WaitFor("something that drifts", static () => GameEntry.Entity.All.OfType<FlotageEntity>().Any());
        var entity = GameEntry.Entity.All.OfType<FlotageEntity>().First();
        var stray = Roots.World.Add(new Node("Stray"));
        // Whoever drags it sends it on its way.
        entity.m_IsStopMotion = true;
        entity.Node.LocalPosition = GameEntry.CameraManager.Position2D.ToVector3();
        Hand.RunFrame();
        var finger = Camera.Main.WorldToScreen(entity.Node.LocalPosition.ToVector2());
        Hand.Drag(finger, finger + new Vector2(90, 0));
        Assert.False(entity.m_IsStopMotion);
        entity.m_IsStopMotion = true;
        entity.Node.LocalPosition = GameEntry.CameraManager.Position2D.ToVector3();
        stray.Attach(new BoxCollider());
        stray.LocalPosition = entity.Node.LocalPosition;
        Hand.Wait(1);
        Assert.True(entity.Available && !stray.IsDestroyed);
        entity.Node.LocalPosition = stray.LocalPosition = new Vector3(9999, 0, 0);
        Hand.Wait(1);
        Assert.False(entity.Available);
        Assert.True(stray.IsDestroyed);
    }

    private static int Gains() => UserDataManager.Instance.GetDiamond() + ItemMgr.Instance.ItemDic.Count;

    private string Tap(int configId)
    {
        Hand.WaitFor("something in the air", () => Find(configId) != null);
        var flotage = Find(configId)!;
        string id = flotage.FlotageId;
        TapDrifting(flotage);
        return id;
    }

    private static FlotageEntity? Find(int configId) => FlotageMgr.Instance.All.FirstOrDefault(each => each.DRFlotage.ID == configId);
}
