using System.Numerics;
using CommonMap;
using GameExpand;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class FashionTest : PlayTest
{
    private const int c_Baker = 850002;
    private const int c_Coat = 840203;
    private const int c_Hat = 840205;
    private const int c_Frock = 1100501;
    private const int c_Petalpip = 100506;

    protected override bool HasElves => true;
    protected override bool IsLoginRepeated => true;

    private static UserDataManager Player => UserDataManager.Instance;

    [Fact]
    public void A_new_suit_shows_a_red_dot_is_tried_on_and_worn_after_a_restart_too()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player.Give(c_Baker, 1, new RESOURCE());
        });
        Assert.Equal((850001, 6), (Player.UserCurrentWholeId, Player.UserCurrentPartTypeIdDicts.Count));
        Hand.WaitFor(
            "its red dots",
            static () => GameEntry.RedDot.GetValue("RoleDress.Whole") == 6 && GameEntry.RedDot.GetValue("RoleDress.Part.3") == 1
        );
        GameEntry.UI.OpenUIForm(UIFormId.RoleDressForm);
        Hand.WaitFor("the dressing room", static () => GameEntry.UI.HasUIForm(UIFormId.RoleDressForm));
        Hand.Wait(1);
        Hand.Tap(GameEntry.ConfigTable.Tables.GetItemName(c_Baker));
        // What is tried on isn't worn yet.
        Hand.Wait(1);
        Assert.Equal(850001, Player.UserCurrentWholeId);
        Assert.Equal(0, GameEntry.RedDot.GetValue("RoleDress.Whole"));
        Hand.Tap("m_BtnConfirm");
        Hand.WaitFor("the other suit", static () => Player.UserCurrentWholeId == c_Baker);
        WaitForSound(SoundId.Cloth);
        WaitForSound(SoundId.Suit);

        // One piece comes off again; a face can't.
        Player.NotifyUSER_PROTAGONIST_SET_DRESS(0, 840202, c_Coat, 840204, 0, 840206, static () => { });
        Hand.WaitFor("no hat", static () => !Player.UserCurrentPartTypeIdDicts.ContainsKey(5));
        Assert.Equal(840201, Player.UserCurrentPartTypeIdDicts[1]);
        EnterIsland();
        Assert.Equal(
            [840201, 840202, c_Coat, 840204, 840206],
            Player.UserCurrentPartTypeIdDicts.OrderBy(static part => part.Key).Select(static part => part.Value)
        );
        Assert.False(Player.IsCurrentUsePartById(c_Hat));
        Assert.Equal(0, GameEntry.RedDot.GetValue("RoleDress"));
        Assert.NotNull(RoleMgr.Instance.PlayerRole);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_dress_is_put_on_an_elf_that_is_large_enough_and_pays_in_the_catalogue()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player.Data.Elfs.Clear();
            player.Give(c_Petalpip, 1, new RESOURCE());
            player.Give(c_Petalpip - 1, 1, new RESOURCE());
            player.Give(c_Frock, 1, new RESOURCE());
            // Again, for nothing.
            player.Give(c_Frock, 1, new RESOURCE());
        });
        Hand.WaitFor("its red dot", static () => GameEntry.RedDot.GetValue("RoleDress.Elf.1005") == 1);
        Hand.WaitFor(
            "the elf",
            static () =>
                ElfMgr.Instance.AllElfDic.Values.Any(static elf =>
                    ElfMgr.Instance.GetElfEntity(elf.ElfServerId) != null && elf.DRElf.Level == 6
                )
        );
        var elf = ElfMgr.Instance.AllElfDic.Values.Single(static elf => elf.DRElf.Level == 6);
        GameEntry.UI.OpenUIForm(UIFormId.RoleDressForm);
        Hand.WaitFor("the dressing room", static () => GameEntry.UI.HasUIForm(UIFormId.RoleDressForm));
        Hand.Wait(1);
        Hand.Tap("ElfToggle");
        Hand.Wait(1);
        Hand.Tap(elf.DRElf.Name);
        Hand.Wait(1);
        Hand.Tap(GameEntry.ConfigTable.Tables.GetItemName(c_Frock));
        Hand.Wait(1);
        Assert.Equal(0, GameEntry.RedDot.GetValue("RoleDress.Elf"));
        Hand.Tap("m_BtnAll");
        Hand.WaitFor("the dress", () => Player.DicInfo.GetValueOrDefault(elf.ElfServerId) == c_Frock);
        Hand.Wait(1);
        Assert.Single(Player.DicInfo);
        Assert.Equal([elf.ElfServerId], Player.eLF_DRESS_INFOs.Single().ClothType);
        // Its kind has quicker hands from now on, once for each dress.
        Assert.Equal(21 / 1.05f / elf.DRElf.BuildMultiplier, elf.ElfHarvestBonus(21), 0.001f);
        GameEntry.UI.CloseUIForm(UIFormId.RoleDressForm);
        Hand.WaitFor("the elf in it", () => ElfMgr.Instance.GetElfEntity(elf.ElfServerId)?.ElfInfo.ElfDressId == c_Frock);

        var book = FashionCatalogManager.Instance;
        Hand.WaitFor(
            "what is due",
            () => GameEntry.RedDot.GetValue("ClothBook.Series.RightCloth") == 1 && book.HasUnclaimedReward(c_Frock)
        );
        int diamonds = Player.GetCurrencyOrProps((int)CurrencyType.Diamond);
        book.C_GET_HANDBOOK_UNLOCK_REWARD("1", [c_Frock]);
        Hand.WaitFor(
            "its reward",
            () => !book.HasUnclaimedReward(c_Frock) && Player.GetCurrencyOrProps((int)CurrencyType.Diamond) == diamonds + 20
        );
        Assert.Equal(20, Player.GetDressHandbookPoint());

        EnterIsland();
        Hand.WaitFor("the elf after a restart", () => ElfMgr.Instance.GetElfEntity(elf.ElfServerId)?.ElfInfo.ElfDressId == c_Frock);
        Assert.False(FashionCatalogManager.Instance.HasUnclaimedReward(c_Frock));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Clothes_are_found_by_quality_by_name_and_by_what_is_missing()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player.Give(c_Baker, 1, new RESOURCE());
        });
        GameEntry.UI.OpenUIForm(UIFormId.FashionSuitForm);
        Hand.WaitForNode("FashionSuitForm");
        Hand.Wait(1);
        Assert.Equal(5, Shelves());
        Hand.Tap("Everything");
        Assert.Equal(1, Shelves());
        Hand.Tap("Mine");
        Assert.Equal(4, Shelves());
        Hand.Tap("Missing");
        Hand.Tap("SS");
        Assert.Equal(1, Shelves());
        Hand.Tap("InputField");
        Hand.Type("Baker");
        Hand.Press(Key.Enter);
        Assert.Equal(1, Shelves());
        Hand.WaitForNode(GameEntry.ConfigTable.Tables.GetItemName(c_Baker));
        Hand.Tap("Elf dresses");
        Assert.Equal(9, Shelves());
        // Wherever something of this is given, it can be seen.
        foreach (int id in (int[])[c_Coat, c_Baker, c_Frock, c_Petalpip])
        {
            Assert.True(UIExtension.ItemPicture(id, 60) is Image { Sprite: not null } or { ChildCount: > 0 }, $"{id}");
        }

        Assert.Empty(Errors);

        // Without the empty rails that fill the sheet.
        int Shelves()
        {
            Hand.Wait(0.5f);
            var list = (ListView)Hand.WaitForNode("m_Series");
            return list.Count - list.Cells.Values.Count(static row => row.GetInChildren<Text>()!.Value == "");
        }
    }

    [Fact]
    public void Pieces_are_tried_on_put_back_and_worn_and_what_is_new_in_the_catalogue_pays()
    {
        const int trousers = 840303;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player.Give(c_Coat, 1, new RESOURCE());
            player.Give(trousers, 1, new RESOURCE());
        });
        string coat = GameEntry.ConfigTable.Tables.GetItemName(c_Coat);
        var diary = new DaySnapshot("Dress", () => Hand);
        GameEntry.UI.OpenUIForm(UIFormId.RoleDressForm);
        diary.RecordForm("Suits", UIFormId.RoleDressForm);
        Hand.Tap("m_TogglePart");
        diary.RecordForm("Faces", UIFormId.RoleDressForm);
        Hand.Tap("m_PartBtns2");
        diary.RecordForm("Coats", UIFormId.RoleDressForm);
        Hand.Tap(coat);
        diary.RecordForm("One tried on", UIFormId.RoleDressForm);
        Hand.Tap("m_BtnRefresh");
        Confirm();
        diary.RecordForm("As before", UIFormId.RoleDressForm);
        Hand.Tap(coat);
        Hand.Wait(0.5f);
        // Whoever leaves is asked, and may stay.
        Hand.Tap("BtnClose");
        Hand.WaitForNode("DialogForm");
        Hand.Wait(1);
        Hand.Tap("BtnCancel");
        Hand.Wait(0.5f);
        Hand.Tap("m_BtnConfirm");
        Hand.WaitForNode("It suits you.");
        Assert.Equal(c_Coat, Player.UserCurrentPartTypeIdDicts[3]);
        diary.RecordForm("Worn", UIFormId.RoleDressForm);
        Hand.Tap("BtnClose");
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.RoleDressForm));

        GameEntry.UI.OpenUIForm(UIFormId.FashionCatalogForm);
        diary.RecordForm("The catalogue", UIFormId.FashionCatalogForm);
        Hand.Tap("Card0");
        diary.RecordForm("Its suits", UIFormId.FashionCatalogForm);
        Hand.Tap("BtnOpenSearch");
        Hand.Tap("InputField");
        Hand.Type("Nobody's");
        Hand.Tap("BtnSearch");
        Hand.WaitForNode(Texts.Get("UI/ClothBook/SearchFail"));
        Assert.Equal([11, 13, 15, 18], FashionCatalogManager.SearchElf_Name("day").Select(static series => series.ID));
        Hand.Tap(Texts.Get("UI/ClothBook/Label/4/1") + Texts.Get("UI/ClothBook/Label/4/2"));
        Hand.Tap(Texts.Get("Cloth/Type/3"));
        diary.RecordForm("Coats in the catalogue", UIFormId.FashionCatalogForm);
        int diamonds = Player.GetDiamond();
        Hand.Tap(coat);
        Hand.WaitForNode("RewardInfoForm");
        Assert.True(Player.GetDiamond() > diamonds || Player.GetDressHandbookPoint() > 0);
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        diary.RecordForm("One paid", UIFormId.FashionCatalogForm);
        Hand.Tap(coat);
        Hand.WaitForNode("ItemAccessForm");
        diary.AssertSame();
        Assert.Empty(Errors);

        void Confirm()
        {
            Hand.WaitForNode("DialogForm");
            Hand.Wait(1);
            Hand.Tap("BtnConfirm");
        }
    }

    [Fact]
    public void Somebody_wants_to_talk_to_the_players_figure_and_pays_once()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.UserEvent));
        Hand.WaitFor("a talk to come", static () => Player.UserRoleExtendId != 0 && RoleMgr.Instance.PlayerRole != null);
        Assert.False(Player.IsRoleEventDue);
        Assert.Null(Button());
        RoleMgr.Instance.PlayerRole!.ToMove();
        WallClock.Skip(TimeSpan.FromSeconds(301));
        Hand.WaitFor("its button", static () => Button() != null);
        // The figure waits for an answer.
        var place = RoleMgr.Instance.PlayerRole.Node.Position;
        Hand.Wait(20);
        Assert.Equal(place, RoleMgr.Instance.PlayerRole.Node.Position);
        GameEntry.CameraManager.SetCamera(RoleMgr.Instance.PlayerRole.Node.Position.ToVector2());
        Hand.Wait(0.5f);
        var button = Button()!;
        Hand.TapAt(Camera.Main.WorldToScreen(button.ToWorld((new Vector2(0.5f) - button.Pivot) * button.Size)));
        Hand.WaitForNode("PlotStoryForm");
        GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
        Hand.WaitFor("its reward", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        Hand.WaitFor(
            "the next talk",
            static () => Player is { UserRoleAwardsReceivedNum: 1, UserRoleExtendId: not 0, IsRoleEventDue: false }
        );
        Hand.WaitFor("no button", static () => Button() == null);
        Assert.Empty(Errors);

        static Button? Button()
        {
            List<Button> buttons = [];
            GameEntry.Entity.GetEntityGroup("ItemUI")!.Node.GetAllInChildren(buttons);
            return buttons.Find(static button => button is { Active: true, Parent.Name: "RoleClick" });
        }
    }

    [Fact]
    public void Visitors_come_walk_change_and_leave_as_they_do_on_their_own_screens()
    {
        const int friend = 7;
        EnterIsland();
        int self = Player.GetUserId();
        var before = RoleMgr.Instance.PlayerRole!.Node.LocalPosition;
        S_FRIEND_PROTAGONIST_VISIT_PUSH Visit(int user, int map = 1) =>
            new()
            {
                FriendUserId = user,
                DestinationUserId = self,
                MapId = map,
                DressIds = { c_Coat },
            };
        S_FRIEND_PROTAGONIST_ACTION_CHANGE_PUSH Move(int user, int time, float x, int type) =>
            new()
            {
                MapId = 1,
                ActionChangeData = new ACTION_CHANGE_DATA
                {
                    UserId = user,
                    MoveTime = time,
                    MoveType = type,
                    BeforeCoord = new ACTION_CHANGE_INFO { X = x - 3 },
                    AfterCoord = new ACTION_CHANGE_INFO { X = x },
                },
            };
        // The later move counts, in whatever order they are told.
        Push(Move(friend, 100, -70, 2));
        Push(Move(friend, 90, -80, 2));
        Push(Visit(friend));
        Push(Visit(friend));
        Push(Visit(self));
        Push(Visit(8, 2));
        Hand.WaitFor("the visitor", static () => Visitors().Length == 1);
        var visitor = Visitors()[0];
        Assert.InRange(visitor.Node.LocalPosition.X, -73.1f, -70);
        Hand.WaitFor("the end of the walk", () => visitor.Node.LocalPosition.X > -70.5f);
        Assert.False(visitor.IsInASelectableState);
        Push(Move(friend, 101, -76, 3));
        Hand.WaitFor("the leap", () => visitor.Node.LocalPosition.X == -76);
        Push(Move(self, 102, -60, 3));
        Push(new S_FRIEND_PROTAGONIST_LEAVE_PUSH { FriendUserId = friend });
        Hand.WaitFor("nobody", static () => Visitors().Length == 0);
        Assert.InRange(Vector3.Distance(before, RoleMgr.Instance.PlayerRole.Node.LocalPosition), 0, 12);
        Assert.Empty(Errors);

        static void Push(IMessage message) =>
            SocketDispatcher.Instance.Dispatch(Vantry.Protocol.MessageTypes.IdOf(message.GetType()), message.ToByteArray());
        static PlayerRoleEntity[] Visitors() => [.. GameEntry.Entity.All.OfType<PlayerRoleEntity>().Where(static role => !role.IsUserSelf)];
    }
}
