using GameExpand;
using User;

namespace Vantry.Server;

internal static class PlayerExchanges
{
    // The opening story has run as far as it goes.
    private const int c_StorySeen = 99, c_GameHours = 24;

    public static void Register()
    {
        Exchange.On<C_USER_HEARTBEAT, S_USER_HEARTBEAT>(static (_, _) => new S_USER_HEARTBEAT { Time = World.Now });
        Exchange.On<C_USER_PENALTY_INFO, S_USER_PENALTY_INFO>(static (_, _) => new S_USER_PENALTY_INFO());
        Exchange.On<C_INIT_USER_INFO, S_INIT_USER_INFO>(static (player, _) => Snapshot(player));
        Exchange.On<C_INIT_USER_INFO2, S_INIT_USER_INFO2>(static (_, _) => new S_INIT_USER_INFO2());
        Exchange.On<C_RIGHTS_INFO, S_RIGHTS_INFO>(static (_, _) => new S_RIGHTS_INFO());
        Exchange.On<C_INIT_GAME_TIME, S_INIT_GAME_TIME>(static (player, _) => GameTime(player));
        Exchange.On<C_UPDATE_USER_SETTING, S_UPDATE_USER_SETTING>(static (player, request) =>
        {
            // A change names one switch; the others are absent.
            var change = new USER_SETTING();
            change.MergeFrom(request.ToByteArray());
            player.Data.Setting.MergeFrom(change);
            return new S_UPDATE_USER_SETTING { UserSetting = player.Data.Setting };
        });
    }

    private static S_INIT_USER_INFO Snapshot(Player player)
    {
        var data = player.Data;
        var info = new S_INIT_USER_INFO
        {
            UserId = player.UserId, NickName = data.NickName, Level = data.Level, Exp = player[CurrencyType.Exp], Gold = player[CurrencyType.Gold],
            Wood = player[CurrencyType.Wood], Diamond = player[CurrencyType.Diamond], Power = player[CurrencyType.Power], ElfPowerMax = player[CurrencyType.Power],
            HandbookPoint = player[CurrencyType.HandbookPoint], Comfort = player[CurrencyType.Comfort], GoldLimit = Player.RoomFor(CurrencyType.Gold),
            WoodLimit = Player.RoomFor(CurrencyType.Wood), RegisterAt = data.RegisteredAt, LastLoginAt = data.LastLoginAt, LoginDaysSum = data.LoginDays,
            UserSetting = data.Setting, LastVisitMapId = 1, IsVideoPlayback = c_StorySeen, FriendFlotageTotalCount = 0
        };
        CurrencyType[] own = [CurrencyType.Gold, CurrencyType.Wood, CurrencyType.Diamond, CurrencyType.HandbookPoint, CurrencyType.Power, CurrencyType.Exp, CurrencyType.Comfort, CurrencyType.ClothbookPoint];
        info.PropList.AddRange(data.Amounts.Where(each => !own.Contains((CurrencyType)each.Key)).Select(static each => new PROP { PropId = each.Key, Quantity = each.Value }));
        return info;
    }

    // A new player arrives in the morning.
    private static S_INIT_GAME_TIME GameTime(Player player)
    {
        var constants = World.Tables.DTGlobalConstant.Data;
        int now = World.Now, hourLength = 3600 / constants.TimeRatio;
        return new S_INIT_GAME_TIME { GameTime = (constants.TimeInitial + (now - player.Data.RegisteredAt) / hourLength) % c_GameHours, SystemTime = now };
    }
}
