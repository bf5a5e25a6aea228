/*
 * Answers the client's requests about the player's own account: login data, settings, worn marks,
 * name, shown elves and purchases for diamonds. The constructor ties each message to its handler.
 * A rename, a choice of elves and a purchase are checked in full with Refused.Unless before player
 * data is touched, and payments go through player.Give, which notes them in the resource of the
 * reply. FillLoginInfo gathers the state of many features into one login message.
 */
using System.Text.Json;
using GameExpand;
using User;

namespace Vantry.Server;

internal sealed class Profile : Feature
{
    // Items are created one by one, so their number is limited. Currencies are only counted, and limited by their price alone.
    private const int c_MaxThings = 1000;

    // Currencies that have fields of their own in the message. Listed among the props as well, they would hide these fields.
    private static readonly CurrencyType[] s_CurrenciesWithFields =
    [
        CurrencyType.Gold,
        CurrencyType.Wood,
        CurrencyType.Diamond,
        CurrencyType.HandbookPoint,
        CurrencyType.Power,
        CurrencyType.Exp,
        CurrencyType.Comfort,
        CurrencyType.ClothbookPoint,
    ];

    public Profile()
    {
        OnQuery<C_USER_HEARTBEAT, S_USER_HEARTBEAT>(static (_, _) => new S_USER_HEARTBEAT { Time = World.Now });
        OnQuery<C_INIT_USER_INFO, S_INIT_USER_INFO>(GetPlayer);
        OnLogin(FillLoginInfo);
        OnQuery<C_INIT_USER_INFO2, S_INIT_USER_INFO2>(static (_, _) => new S_INIT_USER_INFO2());
        OnCommand<C_UPDATE_USER_SETTING, S_UPDATE_USER_SETTING>(SaveSettings);
        OnCommand<C_UPDATE_PERSONALITY, S_UPDATE_PERSONALITY>(PutOn);
        OnCommand<C_UPDATE_NICK_NAME, S_UPDATE_NICK_NAME>(static (player, request) => Rename(player, request.NickName));
        OnCommand<C_UPDATE_ELF_SHOW, S_UPDATE_ELF_SHOW>(static (player, request) => ShowElfs(player, [.. request.ElfConfigIds]));
        OnCommand<C_FAST_BUY_ITEM, S_FAST_BUY_ITEM>(static (player, request) => FastBuyItem(player, request.ConfigId, request.Num));
    }

    private static S_INIT_USER_INFO GetPlayer(Player player, C_INIT_USER_INFO _)
    {
        // The answer already includes what the player has just been given. The client must get these messages before it, or it would add the amounts twice.
        player.PushesBeforeReply.AddRange(player.Pushes.Where(IsGain));
        // The copy above has to come first, since this empties its source. Both use IsGain, so a
        // push is in one of the two lists, never in both.
        player.Pushes.RemoveAll(IsGain);
        return BuildLoginInfo(player);
    }

    private static S_UPDATE_USER_SETTING SaveSettings(Player player, C_UPDATE_USER_SETTING request)
    {
        // The request contains only the switch that was changed.
        var change = new USER_SETTING();
        // The bytes of the request are read as a USER_SETTING. This works only as long as both
        // messages use the same field numbers and types for the same switches.
        change.MergeFrom(request.ToByteArray());
        // MergeFrom wouldn't replace a 1 by a 0, so the fields are copied one by one.
        foreach (var (_, field) in change.FieldsOf())
        {
            // A null is a switch that the request left out, for which the player keeps the old
            // value.
            if (field.GetValue(change) is { } value)
            {
                field.SetValue(player.Data.Setting, value);
            }
        }

        return new S_UPDATE_USER_SETTING { UserSetting = player.Data.Setting };
    }

    /// <summary>
    /// PlayerMarks.PutOn refuses an id that the player doesn't own, so the reply is reached only if
    /// all three were accepted, and can simply repeat the request.
    /// </summary>
    private static S_UPDATE_PERSONALITY PutOn(Player player, C_UPDATE_PERSONALITY request)
    {
        PlayerMarks.PutOn(player.Data, request.HeadId);
        PlayerMarks.PutOn(player.Data, request.HeadFrameId);
        PlayerMarks.PutOn(player.Data, request.EpithetId);
        return new S_UPDATE_PERSONALITY
        {
            HeadId = request.HeadId,
            HeadFrameId = request.HeadFrameId,
            EpithetId = request.EpithetId,
        };
    }

    /// <summary>
    /// Tells which pushes carry amounts that the login data already contains. Level-ups and new
    /// maxima, as Purses pushes them, don't match and stay in Pushes.
    /// </summary>
    private static bool IsGain(IMessage push) => push is S_RESOURCE_PUSH or S_PUSH_RESOURCE or S_USER_COMFORT_SAVE;

    private static S_UPDATE_NICK_NAME Rename(Player player, string name)
    {
        var data = player.Data;
        if (data.NickName != "")
        {
            // Muted players can't change their name, because others read it, but may choose their first one.
            Penalties.RequireNotMuted(player);
        }

        Refused.Unless(
            ProfileRules.IsValidName(World.Tables, name) && World.IsDecent(name),
            Refusal.Mismatch,
            $"A name must be decent, and have 1 to {World.Tables.DTGlobalConstant.Data.MaxNameLength} letters or digits."
        );
        // The price follows from the number of changes before this one. Penalties.ResetName sets
        // that number back to 0, so the name after it costs the same as a first one.
        int price = ProfileRules.PriceOfName(World.Tables, data.NickNameChanges);
        Refused.Unless(
            player[CurrencyType.Diamond] >= price,
            Refusal.NotEnough,
            $"A new name costs {price} diamonds, more than the player has."
        );
        // Nothing is written before this point, so a refused name leaves the name, the count and
        // the diamonds as they were.
        data.NickName = name;
        data.NickNameChanges++;
        // Ends a forced change of name, so that Penalties no longer shows one at login.
        Penalties.OnNamed(player);
        var reply = new S_UPDATE_NICK_NAME { UpdateNickNameCount = data.NickNameChanges, Resource = new RESOURCE() };
        if (price > 0)
        {
            // A negative gift is a payment: it lowers the balance and puts the negative amount
            // into the reply.
            player.Give((int)CurrencyType.Diamond, -price, reply.Resource);
        }

        return reply;
    }

    // The player can show any elf that was ever met, even if it no longer lives here.
    private static S_UPDATE_ELF_SHOW ShowElfs(Player player, int[] elfs)
    {
        // This is the stored list, so it may be cleared only after the check, in which an elf that
        // is already shown passes because it is still listed here.
        var shown = player.Data.ShownElfs;
        Refused.Unless(
            elfs.Length <= ProfileRules.MaxShownElves
                && elfs.Distinct().Count() == elfs.Length
                && elfs.All(id => shown.Contains(id) || Handbook.HasMetElf(player, id) || Wardrobe.Of(player).Dresses.Contains(id)),
            Refusal.Mismatch,
            $"The player can show up to {ProfileRules.MaxShownElves} different elves, and only those that were met."
        );
        // An empty request passes the check too, and then no elf is shown.
        shown.Clear();
        shown.AddRange(elfs);
        return new S_UPDATE_ELF_SHOW { ShowElfConfigIds = { elfs } };
    }

    private static S_FAST_BUY_ITEM FastBuyItem(Player player, int configId, int count)
    {
        // For items the limit is per purchase: 1000 pass and 1001 are refused, while 1001 of a
        // currency go on to the price check. Ids without a price above 0 are refused here, before
        // a cost is worked out.
        Refused.Unless(
            count > 0
                && (count <= c_MaxThings || World.Tables.GetConfigIdType(configId) != ConfigIdType.ItemId)
                && FastBuy.UnitPriceOf(World.Tables, configId) > 0
                && Player.CanBeGiven(configId),
            Refusal.Mismatch,
            $"{count} of {configId} can't be bought for diamonds."
        );
        int cost = FastBuy.CostOf(World.Tables, configId, count);
        Refused.Unless(
            player[CurrencyType.Diamond] >= cost,
            Refusal.NotEnough,
            $"{count} of {configId} cost {cost} diamonds, more than the player has."
        );
        // IsFull is false for whatever isn't gold or wood, so the id of an item can be cast as
        // well. Without this check, GiveCurrency would turn gold bought for a full purse into an
        // item on the island.
        Refused.Unless(!Purses.IsFull(player, (CurrencyType)configId), Refusal.NotNow, "The purse is full.");
        var reply = new S_FAST_BUY_ITEM { Resource = new RESOURCE() };
        // The payment and the goods go into the same resource, so the client gets both changes in
        // one reply.
        player.Give((int)CurrencyType.Diamond, -cost, reply.Resource);
        // The amount is the one that the client has shown for this price.
        player.Give(configId, FastBuy.AmountFor(World.Tables, configId, cost), reply.Resource);
        return reply;
    }

    /// <summary>
    /// InitCount is the number of free wakes used, not of those left: with 5 in all and 2 left, it
    /// is 3. LastVisitMapId is never below the island's id, so a smaller stored id sends the player
    /// to the island.
    /// </summary>
    private static void FillLoginInfo(Player player, S_INIT_USER_INFO info)
    {
        var data = player.Data;
        info.MergeFrom(
            new S_INIT_USER_INFO
            {
                UserId = player.UserId,
                NickName = data.NickName,
                UpdateNickNameCount = data.NickNameChanges,
                Level = data.Level,
                Exp = player[CurrencyType.Exp],
                Gold = player[CurrencyType.Gold],
                GoldLimit = Purses.BaseCapacityOf(player, CurrencyType.Gold),
                Wood = player[CurrencyType.Wood],
                WoodLimit = Purses.BaseCapacityOf(player, CurrencyType.Wood),
                Diamond = player[CurrencyType.Diamond],
                Power = player[CurrencyType.Power],
                ElfPowerMax = player.HighestAmountOf(CurrencyType.Power),
                Comfort = player[CurrencyType.Comfort],
                ComfortMax = player.HighestAmountOf(CurrencyType.Comfort),
                HandbookPoint = player[CurrencyType.HandbookPoint],
                DressHandbookPoint = player[CurrencyType.ClothbookPoint],
                RegisterAt = data.RegisteredAt,
                LastLoginAt = data.LastLoginAt,
                LoginDaysSum = data.LoginDays,
                UserSetting = data.Setting,
                InitCount = ElfHomes.FreeWakes - player.Get<ElvesData>().FreeWakes,
                InitCountLimit = ElfHomes.FreeWakes,
                AdvCount = ElfHomes.AdvertsLeft(player),
                AdvCountLimit = ElfHomes.AdvertWakes,
                IslandElfFavorLevel = ElfFriends.IslandLevelOf(player),
                ElfFavorLevelAll = ElfFriends.FavorOfAll(player),
                LastVisitMapId = Math.Max(Map.Island, data.LastMapId),
                IsVideoPlayback = player.Get<StoryData>().Seen,
                FriendFlotageTotalCount = Visits.FindsToday(player),
                FuncTag = JsonSerializer.Serialize(World.FuncTagOf(player)),
            }
        );
        // This call also changes the player's data: it adds default marks and the heads of
        // grown-up elves, and removes marks that have ended.
        info.PersonalityList.AddRange(PlayerMarks.AtLogin(player));
        // An attribute without recorded sources is still sent, with an empty list of sources.
        info.AttrList.AddRange(
            data.Attributes.Select(each => new ATTR
            {
                AttrId = each.Key,
                AttrValue = each.Value,
                AttrSource =
                {
                    (data.AttributeSources.GetValueOrDefault(each.Key)?.Values ?? []).Select(static source => new ATTR_SOURCE_DATA
                    {
                        SourceId = source.Key,
                        Num = source.Value,
                    }),
                },
            })
        );
        info.EmojiList.AddRange(data.Emojis);
        info.AdvList.AddRange(Adverts.GiftsOf(player));
        info.ShowElfConfigIds.AddRange(data.ShownElfs);
        info.RightsList.AddRange(Rights.DescribeAll(player));
        // What isn't in s_CurrenciesWithFields is sent here, so a currency that gets a field of
        // its own in the message must be added to that array as well.
        info.PropList.AddRange(
            data.Amounts.Where(static each => !s_CurrenciesWithFields.Contains((CurrencyType)each.Key))
                .Select(static each => new PROP { PropId = each.Key, Quantity = each.Value })
        );
    }
}
