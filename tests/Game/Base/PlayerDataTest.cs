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
    private const int c_Sticker = 810102;
    private const int c_MoreGifts = 170006;

    protected override bool HasSamples => true;

    [Fact]
    public void Rights_and_attributes_make_room_for_more_gold()
    {
        EnterIsland();
        var player = UserDataManager.Instance;
        Push(ProtoDef.UPDATE_GOLD_LIMIT, new S_UPDATE_GOLD_LIMIT { GoldLimit = 1000 });
        Push(ProtoDef.USER_ATTR_SAVE, new S_USER_ATTR_SAVE { UserAddAttrList = { Attr(5, 60), Attr(6, 10), Attr(5, 40) } });
        Push(ProtoDef.RIGHTS_UPDATE, new S_RIGHTS_UPDATE { RightsList = { Right(5, 200), Right(6, 20) } });
        // 1.3 times 1300, in floats.
        Assert.Equal(1689, player.GetMaxGold());
        Assert.Equal(210, player.CalculateAttrBonus(AttrType.GoldCapacity, 1000), 0.01f);
        Assert.Equal(player.GetMaxWood(), player.GetMaxCurrencyOrProps((int)CurrencyType.Wood));

        // A right whose time is over comes back without effect.
        var over = Right(5, 200);
        over.Status = 2;
        Push(ProtoDef.RIGHTS_UPDATE, new S_RIGHTS_UPDATE { RightsList = { over } });
        Assert.Equal(1430, player.GetMaxGold());
    }

    [Fact]
    public void What_a_new_day_brings_is_counted_once()
    {
        EnterIslandAfter(static player => player.Data.Level = 20);
        int tickets = 0;
        ActOnServer(static player =>
        {
            player[CurrencyType.TravelTicket] = 1;
            player.Get<Vantry.Server.TravelData>().TicketsOn = 1;
        });
        bool isKnown = false;
        UserDataManager.Instance.Initialization(() => isKnown = true);
        Hand.WaitFor("the answer", () => isKnown);
        Hand.Wait(1);
        ActOnServer(player => tickets = player[CurrencyType.TravelTicket]);
        Assert.True(tickets > 1);
        Assert.Equal(tickets, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.TravelTicket));
    }

    [Fact]
    public void A_change_set_changes_what_it_names_and_nothing_else()
    {
        EnterIsland();
        var player = UserDataManager.Instance;
        int gold = player.GetGold();
        int wood = player.GetWood();
        int exp = player.GetExp();
        int limit = player.GetMaxGold();
        List<(CurrencyType, int, int)> told = [];
        Scope.Program.Subscribe<CurrencyUpdateEventArgs>(e => told.Add((e.CurrencyType, e.Count, e.addCount)));
        var gains = new RESOURCE
        {
            ChangeCurrency = new CURRENCY
            {
                Gold = 1,
                Wood = 2,
                Diamond = 3,
                HandbookPoint = 5,
                Exp = 7,
                DressHandbookPoint = 33,
                Power = 6,
            },
        };
        Assert.All(RewardInfoManager.GetResourceInfo(gains), static gain => Assert.Equal(gain.configId, gain.Count));
        Push(
            ProtoDef.PUSH_RESOURCE,
            new S_PUSH_RESOURCE
            {
                Resource = new RESOURCE
                {
                    AddUserEmoji = { c_Sticker },
                    ChangeCurrency = new CURRENCY
                    {
                        Gold = 7,
                        Wood = 0,
                        Exp = 5,
                    },
                    // Spare steps end with their journey.
                    ChangeProps =
                    {
                        new PROP { PropId = (int)CurrencyType.TravelTicket, Quantity = 2 },
                        new PROP { PropId = (int)CurrencyType.TravelSpecialTicket, Quantity = 1 },
                    },
                    AddUserPersonality =
                    {
                        new PERSONALITY { PersonalityId = 801003, Type = (int)UserPersonalityType.Head },
                    },
                },
            }
        );
        Hand.Wait(0.1f);
        Assert.Equal((gold + 7, wood, exp, limit), (player.GetGold(), player.GetWood(), player.GetExp(), player.GetMaxGold()));
        Assert.Equal([(CurrencyType.Gold, gold + 7, 7), (CurrencyType.TravelTicket, 2, 2)], told);
        Assert.Contains(801003, player.GetUnlockedUserPersonalityConfigIds(UserPersonalityType.Head));
        Assert.True(player.IsShowRedTip);
        Assert.True(player.isUnlockEmoji(c_Sticker));
    }

    [Fact]
    public void Gains_are_listed_one_by_one_or_together_and_each_thing_knows_its_ways()
    {
        const int petalpip = 100501;
        const int fine = 140001;
        const int shell = 210101;
        const int ticket = (int)CurrencyType.TravelTicket;
        const int chosen = 307;
        const int random = 308;
        EnterIsland();
        var gains = new RESOURCE
        {
            AddElf =
            {
                new ELF { ConfigId = petalpip },
                new ELF { ConfigId = petalpip },
                new ELF { ConfigId = fine },
            },
            ChangeProps =
            {
                new PROP { PropId = ticket, Quantity = 5 },
                new PROP { PropId = ticket, Quantity = -3 },
            },
        };
        Assert.Equal(
            [(petalpip, 1), (petalpip, 1), (fine, 1), (ticket, 5)],
            RewardInfoManager.GetResourceInfo(gains).Select(static gain => (gain.configId, gain.Count))
        );
        var all = RewardInfoManager.GetRewardInfo(gains).ConvertAll(static gain => (gain.configId, gain.Count));
        Assert.Equal((3, (fine, 1)), (all.Count, all[0]));
        Assert.Contains((petalpip, 2), all);
        Assert.Contains((ticket, 2), all);

        var ways = ItemAccessManager.Instance;
        Assert.Equal(ItemAccessManager.Work, ways.GetMode(petalpip, 0, needChackChest: true));
        Assert.NotEmpty(ways.AttrNumGroups);
        Assert.Equal(
            (ItemAccessManager.Output, ItemAccessManager.Use, ItemAccessManager.Ways),
            (
                ways.GetMode(shell, 0, needChackChest: true),
                ways.GetMode(ticket, 0, needChackChest: true),
                ways.GetMode(1, 0, needChackChest: true)
            )
        );
        Assert.Empty(ways.AttrNumGroups);
        Assert.Equal(
            (ItemAccessManager.OptionalChest, ItemAccessManager.RandomChest, ItemAccessManager.Ways),
            (
                ways.GetMode(chosen, 0, needChackChest: true),
                ways.GetMode(random, 0, needChackChest: true),
                ways.GetMode(chosen, 0, needChackChest: false)
            )
        );
    }

    [Fact]
    public void Whoever_waits_for_it_hears_of_every_rise()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 8;
            player[CurrencyType.Power] = 200;
            player[CurrencyType.Comfort] = 100;
        });
        var player = UserDataManager.Instance;
        Hand.WaitForNode("200");
        List<Condition> told = [];
        Scope.Program.Subscribe<GameTaskEventArgs>(e => told.Add(e.ConditionType));
        foreach (
            var (rise, condition) in ((Action, Condition)[])
                [
                    (
                        static () => Push(ProtoDef.USER_ATTR_SAVE, new S_USER_ATTR_SAVE { UserAddAttrList = { Attr(1, 10) } }),
                        Condition.Power
                    ),
                    (
                        static () => Push(ProtoDef.USER_ATTR_SAVE, new S_USER_ATTR_SAVE { UserAddAttrList = { Attr(103001, 5) } }),
                        Condition.Comfort1
                    ),
                    (static () => Push(ProtoDef.UPDATE_MAX, new S_UPDATE_MAX { Comfort = 300 }), Condition.Comfort),
                    (() => player.SetIslandElfFavorLevel(3), Condition.IsFavor),
                    (() => player.UserPrivilegeVipLevelUpdate(2), Condition.Vip),
                    (
                        static () =>
                            Push(
                                ProtoDef.USER_LEVEL_UP,
                                new S_USER_LEVEL_UP
                                {
                                    LevelUpList =
                                    {
                                        new USER_LEVEL_UP_ONE { Level = 8 },
                                        new USER_LEVEL_UP_ONE { Level = 9 },
                                    },
                                }
                            ),
                        Condition.Level
                    ),
                ]
        )
        {
            told.Clear();
            rise();
            Hand.RunFrame();
            Assert.Contains(condition, told);
        }

        Assert.Equal((220, 105, 300, 10), (player.GetElfPower(), player.GetComfort(), player.GetComfortMax(), player.GetLevel()));
        Hand.WaitForNode("220");

        player.SetHandbookPoint(7);
        Hand.Open(UIFormId.UserInfoForm);
        Assert.Equal("7", Hand.WaitForNode("BtnCenterAttr2").GetInChildren<Text>(true)!.Value);
        Push(ProtoDef.PUSH_RESOURCE, new S_PUSH_RESOURCE { Resource = new RESOURCE { AllCurrency = new CURRENCY { Exp = 30 } } });
        Hand.RunFrame();
        Assert.Equal(
            $"(30/{GameEntry.ConfigTable.Tables.DTPlayerLevel[10].Exp})",
            Hand.WaitForNode("UserInfoForm").GetInChildren<Bar>(true)!.Caption
        );
    }

    [Fact]
    public void A_purse_shows_how_full_it_is_and_a_new_day_what_the_server_knows()
    {
        EnterIslandAfter(static player =>
        {
            player[CurrencyType.Gold] = 2500;
            player[CurrencyType.Wood] = 1500;
            player[CurrencyType.TravelTicket] = 2;
        });
        var player = UserDataManager.Instance;
        var fill = Hand.WaitForNode("Gold").GetInChildren<PurseFill>(true)!;
        Assert.Equal(0.57f, fill.FillAmount, 0.001f);
        Push(ProtoDef.USER_ATTR_SAVE, new S_USER_ATTR_SAVE { UserAddAttrList = { Attr(5, 3000) } });
        Hand.RunFrame();
        Assert.Equal(0.409f, fill.FillAmount, 0.001f);
        Assert.True(player.CurrencyOrPropsCeiling((int)CurrencyType.Wood));
        Push(ProtoDef.RIGHTS_UPDATE, new S_RIGHTS_UPDATE { RightsList = { Right(7, 1) } });
        Assert.False(player.CurrencyOrPropsCeiling((int)CurrencyType.Wood));
        Hand.RunFrame();
        Assert.InRange(Hand.WaitForNode("Wood").GetInChildren<PurseFill>(true)!.FillAmount, 0, 0.9999f);

        // Elsewhere something was paid, and a favour ends.
        ActOnServer(static player =>
        {
            player[CurrencyType.Gold] -= 100;
            player.Data.Amounts.Remove((int)CurrencyType.TravelTicket);
            Vantry.Server.Rights.Grant(player, [c_MoreGifts], World.Now + 60);
        });
        Hand.WaitFor("the favour", () => player.GetEffectiveRightsValue((RightsType.AddGiftCount, 0)) == 2);
        List<int> told = [];
        Scope.Program.Subscribe<CurrencyUpdateEventArgs>(e => told.Add((int)e.CurrencyType * 10000 + e.Count));
        WallClock.Skip(TimeSpan.FromSeconds(61));
        Hand.WaitFor("its end", () => player.GetEffectiveRightsValue((RightsType.AddGiftCount, 0)) == 0);
        Assert.Empty(told);
        WallClock.Skip(TimeSpan.FromDays(1));
        Hand.WaitFor("what is known", () => player.GetGold() == 2400);
        Hand.RunFrame();
        Assert.Contains((int)CurrencyType.Gold * 10000 + 2400, told);
        Assert.Equal(0, player.GetCurrencyOrProps((int)CurrencyType.TravelTicket));
    }

    [Fact]
    public void What_the_server_tells_is_what_the_player_sees()
    {
        EnterIsland();
        Hand.WaitFor("the frame", static () => Hand.Find("Gold") != null);
        int wood = UserDataManager.Instance.GetWood();
        Assert.Null(Hand.Find("m_UserDateRedTip"));
        UserDataManager.Instance.AddNickNameModifyCount();
        foreach (
            var (what, id, message, seen, expected) in ((string, int, IMessage, Func<string>, string)[])
                [
                    ("gold", ProtoDef.PUSH_RESOURCE, Gains(new CURRENCY { Gold = 7 }), () => TextOf("Gold"), "207"),
                    ("a price", ProtoDef.PUSH_RESOURCE, Gains(new CURRENCY { Diamond = -3 }), () => TextOf("Diamond"), "17"),
                    (
                        "a full store",
                        ProtoDef.UPDATE_GOLD_LIMIT,
                        new S_UPDATE_GOLD_LIMIT { GoldLimit = 207 },
                        static () => $"{UserDataManager.Instance.CurrencyOrPropsCeiling((int)CurrencyType.Gold)}",
                        "True"
                    ),
                    (
                        "room for wood",
                        ProtoDef.UPDATE_WOOD_LIMIT,
                        new S_UPDATE_WOOD_LIMIT { WoodLimit = wood + 1 },
                        static () => $"{UserDataManager.Instance.CurrencyOrPropsCeiling((int)CurrencyType.Wood)}",
                        "False"
                    ),
                    (
                        "the last wood",
                        ProtoDef.PUSH_RESOURCE,
                        Gains(new CURRENCY { Wood = 1 }),
                        static () => $"{UserDataManager.Instance.CurrencyOrPropsCeiling((int)CurrencyType.Wood)}",
                        "True"
                    ),
                    (
                        "a level",
                        ProtoDef.USER_LEVEL_UP,
                        new S_USER_LEVEL_UP { LevelUpList = { new USER_LEVEL_UP_ONE { Level = 1 } } },
                        () => TextOf("BtnUserInfo"),
                        "2"
                    ),
                    (
                        "a new face",
                        ProtoDef.PUSH_RESOURCE,
                        new S_PUSH_RESOURCE
                        {
                            Resource = new RESOURCE
                            {
                                AddUserPersonality =
                                {
                                    new PERSONALITY { PersonalityId = 801003, Type = (int)UserPersonalityType.Head },
                                },
                            },
                        },
                        static () => $"{Hand.Find("m_UserDateRedTip") != null}",
                        "True"
                    ),
                    (
                        "another name",
                        ProtoDef.USER_PENALTY_PUSH,
                        new S_USER_PENALTY_PUSH { NickName = "Somebody" },
                        UserDataManager.Instance.GetNickName,
                        "Somebody"
                    ),
                    (
                        "the next one for nothing",
                        ProtoDef.USER_PENALTY_PUSH,
                        new S_USER_PENALTY_PUSH { NickName = "Somebody" },
                        static () => $"{UserDataManager.Instance.GetNickNameModifyCount()}",
                        "0"
                    ),
                    (
                        "no other name",
                        ProtoDef.USER_PENALTY_PUSH,
                        new S_USER_PENALTY_PUSH(),
                        UserDataManager.Instance.GetNickName,
                        "Somebody"
                    ),
                    (
                        "the strongest day",
                        ProtoDef.UPDATE_MAX,
                        new S_UPDATE_MAX { Power = 1600 },
                        static () => $"{UserDataManager.Instance.GetPowerMax()} {UserDataManager.Instance.GetComfortMax()}",
                        "1600 0"
                    ),
                    (
                        "comfort",
                        ProtoDef.USER_COMFORT_SAVE,
                        new S_USER_COMFORT_SAVE { AddComfort = 30 },
                        static () => $"{UserDataManager.Instance.GetComfort()}",
                        "30"
                    ),
                    (
                        "two levels at once",
                        ProtoDef.USER_LEVEL_UP,
                        new S_USER_LEVEL_UP
                        {
                            LevelUpList =
                            {
                                new USER_LEVEL_UP_ONE { Level = 2 },
                                new USER_LEVEL_UP_ONE { Level = 3 },
                            },
                        },
                        () => TextOf("BtnUserInfo"),
                        "4"
                    ),
                ]
        )
        {
            Push(id, message);
            Hand.Wait(0.2f);
            Assert.Equal((what, expected), (what, seen()));
            // A new level opens a form of its own.
            Hand.CloseForms();
        }

        SettingManager.Instance.SetMerge5(true);
        SettingManager.Instance.SetShowMergeCount(false);
        WaitForAnswers();
        Hand.Open(UIFormId.SettingForm);
        Assert.Equal((true, false), (((Switch)Hand.WaitForNode("Tog_5MergerPic")).IsOn, ((Switch)Hand.WaitForNode("Tog_Merger_Num")).IsOn));
    }

    [Fact]
    public void What_is_worn_gives_way_when_its_time_is_over()
    {
        const int frog = 801003;
        EnterIsland();
        var player = UserDataManager.Instance;
        int first = player.GetHeadId();
        Push(
            ProtoDef.PUSH_RESOURCE,
            new S_PUSH_RESOURCE
            {
                Resource = new RESOURCE
                {
                    AddUserPersonality =
                    {
                        new PERSONALITY
                        {
                            PersonalityId = frog,
                            Type = (int)UserPersonalityType.Head,
                            ExpirationTime = Now + 100,
                        },
                    },
                },
            }
        );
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
        EnterIsland();
        var tables = GameEntry.ConfigTable.Tables;
        UserDataManager.Instance.UnlockedUserPersonality(UserPersonalityType.Head, tables.DTGlobalConstant.Data.DefaultHeadID, 0);
        Assert.False(UserDataManager.Instance.GetUnlockedUserPersonalityIsNew(UserPersonalityType.Head));
        Hand.Give(frog, 1);
        EnterIsland();
        Assert.True(UserDataManager.Instance.GetUnlockedUserPersonalityInfo(frog)!.IsNew);
        UserDataManager.Instance.SetUnlockedUserPersonalityOld(UserPersonalityType.Head);
        EnterIsland();
        Assert.False(UserDataManager.Instance.GetUnlockedUserPersonalityInfo(frog)!.IsNew);
    }

    [Fact]
    public void Payments_are_heard_and_every_day_begins_with_a_new_look_at_the_player()
    {
        EnterIsland();
        int paid = 0;
        int asked = 0;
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
        EnterIsland();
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

    private string TextOf(string node) => Hand.WaitForNode(node).GetInChildren<Text>(true)!.Value;

    private static S_PUSH_RESOURCE Gains(CURRENCY currency) => new() { Resource = new RESOURCE { ChangeCurrency = currency } };

    private static void Push(int id, IMessage message) => SocketDispatcher.Instance.Dispatch(id, message.ToByteArray());

    private static ATTR Attr(int id, float value) => new() { AttrId = id, AttrValue = value };

    private static RIGHTS Right(int attr, float value) =>
        new()
        {
            Type = (int)RightsType.AddAttr,
            Status = 1,
            Attr = Attr(attr, value),
        };
}
