using CommonMap;
using GameExpand;
using Google.Protobuf;
using User;
using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;

namespace Vantry.Tests.Game;

public sealed class PlayerDataTest : PlayTest
{
    [Fact]
    public void Rights_and_attributes_make_room_for_more_gold()
    {
        Enter();
        var player = UserDataManager.Instance;
        Push(ProtoDef.UPDATE_GOLD_LIMIT, new S_UPDATE_GOLD_LIMIT { GoldLimit = 1000 });
        Push(ProtoDef.USER_ATTR_SAVE, new S_USER_ATTR_SAVE { UserAddAttrList = { Attr(5, 60), Attr(6, 10), Attr(5, 40) } });
        Push(ProtoDef.RIGHTS_UPDATE, new S_RIGHTS_UPDATE { RightsList = { Right(5, 200), Right(6, 20) } });
        // 1.3 times 1300, in floats.
        Assert.Equal(1689, player.GetMaxGold());
        Assert.Equal(player.GetMaxWood(), player.GetMaxCurrencyOrProps((int)CurrencyType.Wood));

        // A right whose time is over comes back without effect.
        var over = Right(5, 200);
        over.Status = 2;
        Push(ProtoDef.RIGHTS_UPDATE, new S_RIGHTS_UPDATE { RightsList = { over } });
        Assert.Equal(1430, player.GetMaxGold());
    }

    [Fact]
    public void A_change_set_changes_what_it_names_and_nothing_else()
    {
        Enter();
        var player = UserDataManager.Instance;
        var (gold, wood, exp, limit) = (player.GetGold(), player.GetWood(), player.GetExp(), player.GetMaxGold());
        List<(CurrencyType, int, int)> told = [];
        Scope.Program.Subscribe<CurrencyUpdateEventArgs>(e => told.Add((e.CurrencyType, e.Count, e.addCount)));
        Push(ProtoDef.PUSH_RESOURCE, new S_PUSH_RESOURCE
        {
            Resource = new RESOURCE
            {
                ChangeCurrency = new CURRENCY { Gold = 7, Wood = 0, Exp = 5 },
                ChangeProps = { new PROP { PropId = (int)CurrencyType.TravelTicket, Quantity = 2 } },
                AddUserPersonality = { new PERSONALITY { PersonalityId = 801003, Type = (int)UserPersonalityType.Head } }
            }
        });
        Hand.Wait(0.1f);
        Assert.Equal((gold + 7, wood, exp, limit), (player.GetGold(), player.GetWood(), player.GetExp(), player.GetMaxGold()));
        Assert.Equal([(CurrencyType.Gold, gold + 7, 7), (CurrencyType.TravelTicket, 2, 2)], told);
        Assert.Contains(801003, player.GetUnlockedUserPersonalityConfigIds(UserPersonalityType.Head));
        Assert.True(player.IsShowRedTip);
    }

    [Fact]
    public void What_the_server_tells_is_what_the_player_sees()
    {
        Enter();
        Hand.WaitFor("the frame", static () => Vantry.Workbench.Hand.Find("Gold") != null);
        int wood = UserDataManager.Instance.GetWood();
        foreach (var (what, id, message, seen, expected) in ((string, int, IMessage, Func<string>, string)[])
        [
            ("gold", ProtoDef.PUSH_RESOURCE, Gains(new CURRENCY { Gold = 7 }), () => TextOf("Gold"), "207"),
            ("a price", ProtoDef.PUSH_RESOURCE, Gains(new CURRENCY { Diamond = -3 }), () => TextOf("Diamond"), "17"),
            ("a full store", ProtoDef.UPDATE_GOLD_LIMIT, new S_UPDATE_GOLD_LIMIT { GoldLimit = 207 },
                static () => $"{UserDataManager.Instance.CurrencyOrPropsCeiling((int)CurrencyType.Gold)}", "True"),
            ("room for wood", ProtoDef.UPDATE_WOOD_LIMIT, new S_UPDATE_WOOD_LIMIT { WoodLimit = wood + 1 },
                static () => $"{UserDataManager.Instance.CurrencyOrPropsCeiling((int)CurrencyType.Wood)}", "False"),
            ("the last wood", ProtoDef.PUSH_RESOURCE, Gains(new CURRENCY { Wood = 1 }),
                static () => $"{UserDataManager.Instance.CurrencyOrPropsCeiling((int)CurrencyType.Wood)}", "True"),
            ("a level", ProtoDef.USER_LEVEL_UP, new S_USER_LEVEL_UP { LevelUpList = { new USER_LEVEL_UP_ONE { Level = 1 } } }, () => TextOf("BtnUserInfo"), "2"),
            ("a new face", ProtoDef.PUSH_RESOURCE, new S_PUSH_RESOURCE
            {
                Resource = new RESOURCE { AddUserPersonality = { new PERSONALITY { PersonalityId = 801003, Type = (int)UserPersonalityType.Head } } }
            }, static () => $"{Vantry.Workbench.Hand.Find("m_UserDateRedTip") != null}", "True"),
            ("another name", ProtoDef.USER_PENALTY_PUSH, new S_USER_PENALTY_PUSH { NickName = "Somebody" }, UserDataManager.Instance.GetNickName, "Somebody"),
            ("no other name", ProtoDef.USER_PENALTY_PUSH, new S_USER_PENALTY_PUSH(), UserDataManager.Instance.GetNickName, "Somebody"),
            ("the strongest day", ProtoDef.UPDATE_MAX, new S_UPDATE_MAX { Power = 1600 },
                static () => $"{UserDataManager.Instance.GetPowerMax()} {UserDataManager.Instance.GetComfortMax()}", "1600 0"),
            ("comfort", ProtoDef.USER_COMFORT_SAVE, new S_USER_COMFORT_SAVE { AddComfort = 30 }, static () => $"{UserDataManager.Instance.GetComfort()}", "30"),
            ("two levels at once", ProtoDef.USER_LEVEL_UP, new S_USER_LEVEL_UP { LevelUpList = { new USER_LEVEL_UP_ONE { Level = 2 }, new USER_LEVEL_UP_ONE { Level = 3 } } },
                () => TextOf("BtnUserInfo"), "4")
        ])
        {
            Push(id, message);
            Hand.Wait(0.2f);
            Assert.Equal((what, expected), (what, seen()));
        }
        SettingManager.Instance.SetMerge5(true);
        SettingManager.Instance.SetShowMergeCount(false);
        WaitForAnswers();
        Hand.Open(UIFormId.SettingForm);
        Assert.Equal((true, false), (((Switch)Hand.Get("Tog_5MergerPic")).IsOn, ((Switch)Hand.Get("Tog_Merger_Num")).IsOn));
    }

    [Fact]
    public void What_is_worn_gives_way_when_its_time_is_over()
    {
        const int frog = 801003;
        Enter();
        var player = UserDataManager.Instance;
        int first = player.GetHeadId();
        Push(ProtoDef.PUSH_RESOURCE, new S_PUSH_RESOURCE
        {
            Resource = new RESOURCE { AddUserPersonality = { new PERSONALITY { PersonalityId = frog, Type = (int)UserPersonalityType.Head, ExpirationTime = Now + 100 } } }
        });
        player.SetHeadId(frog);
        foreach (var (seconds, worn) in new[] { (50, frog), (100, first) })
        {
            WallClock.Skip(TimeSpan.FromSeconds(seconds));
            Push(ProtoDef.USER_HEARTBEAT, new S_USER_HEARTBEAT());
            Assert.Equal(worn, player.GetHeadId());
        }
        Assert.DoesNotContain(frog, player.GetUnlockedUserPersonalityConfigIds(UserPersonalityType.Head));
    }

    [Fact]
    public void A_face_is_new_until_the_player_has_seen_it_also_after_a_restart()
    {
        const int frog = 801003;
        Enter();
        var tables = GameEntry.ConfigTable.Tables;
        UserDataManager.Instance.UnlockedUserPersonality(UserPersonalityType.Head, tables.DTGlobalConstant.Data.DefaultHeadID, 0);
        Assert.False(UserDataManager.Instance.GetUnlockedUserPersonalityIsNew(UserPersonalityType.Head));
        Hand.Give(frog, 1);
        Enter();
        Assert.True(UserDataManager.Instance.GetUnlockedUserPersonalityInfo(frog)!.IsNew);
        UserDataManager.Instance.SetUnlockedUserPersonalityOld(UserPersonalityType.Head);
        Enter();
        Assert.False(UserDataManager.Instance.GetUnlockedUserPersonalityInfo(frog)!.IsNew);
    }

    [Fact]
    public void Payments_are_heard_and_every_day_begins_with_a_new_look_at_the_player()
    {
        Enter();
        int paid = 0, asked = 0;
        Scope.Program.Subscribe<UserRechargeSumUpdateEventArgs>(_ => paid++);
        GameEntry.WebSocket.Sent += id => asked += id == ProtoDef.INIT_USER_INFO ? 1 : 0;
        UserDataManager.Instance.AddPayment(0);
        UserDataManager.Instance.AddPayment(6);
        Hand.Wait(1.2f);
        Assert.Equal((1, 0), (paid, asked));
        WallClock.Skip(TimeSpan.FromDays(1));
        Hand.Wait(2.2f);
        Assert.Equal(1, asked);
    }

    [Fact]
    public void Rights_are_asked_for_when_their_time_is_over_and_then_once_a_minute()
    {
        Enter();
        int asked = 0;
        GameEntry.WebSocket.Sent += id => asked += id == ProtoDef.RIGHTS_INFO ? 1 : 0;
        var right = Right(5, 200);
        right.RefreshTime = Now + 10;
        Push(ProtoDef.RIGHTS_UPDATE, new S_RIGHTS_UPDATE { RightsList = { right } });
        foreach (var (seconds, times) in new[] { (5, 0), (6, 1), (50, 1), (11, 2) })
        {
            WallClock.Skip(TimeSpan.FromSeconds(seconds));
            Hand.Wait(0.3f);
            Assert.Equal((seconds, times), (seconds, asked));
        }
    }

    private static int Now => (int)TimeUtility.GetClientEpochTimestamp();

    private string TextOf(string node) => Hand.Get(node).GetBelow<Text>(true)!.Value;
    private static S_PUSH_RESOURCE Gains(CURRENCY currency) => new() { Resource = new RESOURCE { ChangeCurrency = currency } };

    private static void Push(int id, IMessage message) => SocketDispatcher.Instance.Dispatch(id, message.ToByteArray());
    private static ATTR Attr(int id, float value) => new() { AttrId = id, AttrValue = value };
    private static RIGHTS Right(int attr, float value) => new() { Type = (int)RightsType.AddAttr, Status = 1, Attr = Attr(attr, value) };
}
