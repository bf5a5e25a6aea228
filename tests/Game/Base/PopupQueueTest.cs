using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class PopupQueueTest : PlayTest
{
    [Fact]
    public void News_come_one_at_a_time_and_never_interrupt_play()
    {
        Enter();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        var queue = GameEntry.UIPopupMgr;
        List<int> seen = [];
        bool isOver = false;
        queue.SetPopupStatus(false);
        queue.AddPopup(new UIPopupParams(UIFormId.AnnouncementForm), (Action)(() => seen.Add(3)));
        queue.AddPopup(new UIPopupParams(UIFormId.AnnouncementForm) { Holds = () => !isOver }, (Action)(() => seen.Add(0)));
        queue.AddPopup(new UIPopupParams(UIFormId.AnnouncementForm), (Action)(() => seen.Add(2)));
        queue.AddPopup(new UIPopupParams(UIFormId.AnnouncementForm), (Action)(() => seen.Add(1)));
        isOver = true;
        queue.SetPopupStatus(true);
        queue.TryShowNextPopup();
        Read();
        Hand.Wait(4);
        Assert.Equal([1], seen);
        Hand.Drag(new Vector2(300, 700), new Vector2(360, 700));
        Hand.Wait(4);
        // Whoever closes a form goes on playing.
        Hand.Tap("BtnUserInfo");
        Hand.Get(nameof(UIFormId.UserInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.UserInfoForm);
        Hand.Wait(4);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.AnnouncementForm));
        // Nor does it wait for whoever comes to another map.
        queue.Arrive();
        queue.TryShowNextPopup();
        Hand.Wait(4);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.AnnouncementForm));
        for (int coming = 2; coming <= 3; coming++)
        {
            PlayAndRest();
            Read();
        }
        Assert.Equal([1, 2, 3], seen);
        Assert.Null(queue.CurrentUIPopupParams);

        void Read()
        {
            int count = seen.Count;
            Hand.Get(nameof(UIFormId.AnnouncementForm));
            GameEntry.UI.CloseUIForm(UIFormId.AnnouncementForm);
            Hand.WaitFor("its end", () => seen.Count > count);
        }
    }

    [Fact]
    public void Nothing_comes_between_two_moves_and_a_late_tap_reaches_neither_it_nor_the_map()
    {
        Enter();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        for (int move = 0; move < 4; move++)
        {
            Hand.Drag(new Vector2(300, 700), new Vector2(360, 700));
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 1), "Merge");
            Hand.Wait(0.6f);
            Assert.False(GameEntry.UI.HasUIForm(UIFormId.GameplayDetailsForm));
        }
        var form = Hand.Get(nameof(UIFormId.GameplayDetailsForm));
        Assert.Equal("ClosingMask", Framework.Get<Pointers>().Pick(Vantry.Workbench.Hand.PlaceOf(form.GetBelow<Button>()!))?.Name);
        Hand.Wait(0.4f);
        Hand.Tap("BtnClose");
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.GameplayDetailsForm));
    }

    [Fact]
    public void The_tap_that_ends_a_form_doesnt_reach_the_one_that_follows()
    {
        Enter();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        GameEntry.UI.OpenUIForm(UIFormId.PlotStoryForm, new PlotStoryParams(2, 270102)
        {
            OnCloseComplete = static () => GameEntry.UI.OpenUIForm(UIFormId.GameplayDetailsForm, "Merge")
        });
        Hand.Tap("m_ObjSkipBtn");
        var form = Hand.Get(nameof(UIFormId.GameplayDetailsForm));
        Assert.Equal("ClosingMask", Framework.Get<Pointers>().Pick(Vantry.Workbench.Hand.PlaceOf(form.GetBelow<Button>()!))?.Name);
    }

    [Fact]
    public void Between_two_forms_the_player_plays_on()
    {
        Enter();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        UserDataManager.Instance.PlayerLevelUpInfos.Add(new User.USER_LEVEL_UP_ONE { Level = 4 });
        var elf = GameEntry.ConfigTable.Tables.DTElfConfig.DataList[0];
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.DiscoverNewElfForm, elf.ID), elf, false);
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.PlayerLevelUpForm));
        Hand.Get("You are level 5 now");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.Wait(4);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.DiscoverNewElfForm));
        Hand.Drag(new Vector2(300, 700), new Vector2(360, 700));
        Hand.Get(nameof(UIFormId.DiscoverNewElfForm));
    }

    [Fact]
    public void Elves_that_come_together_share_a_form_and_can_be_skipped()
    {
        Enter();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        var queue = GameEntry.UIPopupMgr;
        var elves = GameEntry.ConfigTable.Tables.DTElfConfig.DataList.Take(4).ToList();
        queue.SetPopupStatus(false);
        elves.ForEach(elf => queue.AddPopup(new UIPopupParams(UIFormId.DiscoverNewElfForm, elf.ID), elf));
        queue.SetPopupStatus(true);
        queue.TryShowNextPopup();
        foreach (var elf in elves.OrderBy(static elf => elf.ID).Take(2))
        {
            Hand.Get($"{elf.Name} {Texts.Get("Common/Level1", elf.Level)}");
            Hand.Tap("BtnNext");
        }
        Hand.Tap("BtnSkip");
        Hand.Wait(4);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.DiscoverNewElfForm));
        Assert.False(queue.HasNext(UIFormId.DiscoverNewElfForm));
    }

    [Fact]
    public void A_new_level_is_celebrated_at_once_or_when_the_player_rests()
    {
        Enter();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        GameEntry.UI.GetUIGroup(UIGroupId.Main).Node.Add(new UINode("Button", 100, 100) { IsTarget = true }.At(0.5f, 0.7f));
        foreach (bool isPlaying in (bool[])[false, true])
        {
            UserDataManager.Instance.PlayerLevelUpInfos.Add(new User.USER_LEVEL_UP_ONE { Level = 4 });
            Touch();
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.PlayerLevelUpForm) { IsAnswer = true });
            for (int move = 0; isPlaying && move < 3; move++)
            {
                Hand.Wait(1.5f);
                Assert.False(GameEntry.UI.HasUIForm(UIFormId.PlayerLevelUpForm));
                Touch();
            }
            Hand.Wait(isPlaying ? 2.2f : 0.6f);
            Assert.True(GameEntry.UI.HasUIForm(UIFormId.PlayerLevelUpForm));
            Hand.Wait(1);
            Hand.Tap("BtnConfirm");
            Hand.Wait(2);

            void Touch()
            {
                if (isPlaying)
                {
                    Play();
                }
                else
                {
                    Hand.TapAt(Hand.PlaceOf("Button"));
                }
            }
        }
    }

    [Fact]
    public void Two_offers_are_a_quarter_of_an_hour_apart_whatever_comes_between()
    {
        Enter();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        var queue = GameEntry.UIPopupMgr;
        queue.SetPopupStatus(false);
        for (int offer = 1; offer <= 2; offer++)
        {
            queue.AddPopup(new UIPopupParams(UIFormId.MonthCardExpirationForm, offer), new MonthCardExpirationFormParam(false, MonthCardMgr.Plus, true, null));
        }
        queue.SetPopupStatus(true);
        See(UIFormId.MonthCardExpirationForm);
        queue.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 1), "Merge");
        See(UIFormId.GameplayDetailsForm);
        PlayAndRest();
        Hand.Wait(3);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.MonthCardExpirationForm));
        WallClock.Skip(TimeSpan.FromMinutes(15));
        See(UIFormId.MonthCardExpirationForm);

        void See(UIFormId form)
        {
            PlayAndRest();
            Hand.Get($"{form}");
            GameEntry.UI.CloseUIForm(form);
            Hand.Wait(1);
        }
    }

    [Fact]
    public void What_a_new_level_opens_waits_until_the_level_is_celebrated()
    {
        Enter();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        UserDataManager.Instance.PlayerLevelUpInfos.Add(new User.USER_LEVEL_UP_ONE { Level = 4 });
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.AnnouncementForm));
        Hand.Wait(1);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.AnnouncementForm));
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.PlayerLevelUpForm));
        Hand.Get("You are level 5 now");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.PlayerLevelUpForm));
        PlayAndRest();
        Hand.WaitFor("the notices", static () => GameEntry.UI.HasUIForm(UIFormId.AnnouncementForm));
    }

    [Fact]
    public void They_come_by_their_rank_and_only_where_they_belong()
    {
        Enter();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        var queue = GameEntry.UIPopupMgr;
        queue.SetPopupStatus(false);
        queue.AddPopup(new UIPopupParams(UIFormId.AnnouncementForm));
        queue.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 2), "Merge");
        queue.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 1), "Merge");
        queue.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 3, 2), "Merge");
        Assert.False(queue.CanAddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 2)));
        queue.SetPopupStatus(true);
        foreach (var (form, child) in ((UIFormId, int)[])[(UIFormId.GameplayDetailsForm, 1), (UIFormId.GameplayDetailsForm, 2), (UIFormId.AnnouncementForm, 0)])
        {
            PlayAndRest();
            Hand.WaitFor(form.ToString(), () => GameEntry.UI.HasUIForm(form));
            Assert.Equal((child, 0), (queue.CurrentUIPopupParams!.ChildTypeId, queue.CurrentUIPopupParams.MapId));
            GameEntry.UI.CloseUIForm(form);
            Hand.Wait(0.1f);
            queue.SetPopupStatus(true);
        }
        queue.ShowNextPopup();
        Assert.Null(queue.CurrentUIPopupParams);
    }

    private void Play() => Hand.Drag(new Vector2(300, 700), new Vector2(360, 700));

    private void PlayAndRest()
    {
        Play();
        Hand.Wait(45);
    }
}
