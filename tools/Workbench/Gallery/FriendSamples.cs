using CommonMap;
using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.FriendInfoForm)]
    private static object SomebodysCard() =>
        new FriendInfoFormParam(
            new USER_DETAIL_INFO
            {
                UserId = 900001,
                NickName = Localize("Peachy", "小桃子"),
                HeadId = 801005,
                HeadFrameId = 802003,
                EpithetId = 803002,
                Level = 31,
                PowerAll = 4820,
                HandbookPoint = 312,
                Comfort = 960,
                MapPlotCount = 148,
                IsFriend = true,
                IntimacyLevel = 3,
                DressIds = { 840201, 840202, 840103, 840104 },
                ShowElfConfigIds = { 100503, 101204, 100602 },
                ClubName = Localize("Teapot Crew", "茶壶小队"),
            }
        );

    [Sample(UIFormId.FriendMapForm)]
    private static object SomebodysIsland() =>
        new USER_LIST_PROFILE_INFO
        {
            UserId = 900001,
            NickName = Localize("Peachy", "小桃子"),
            HeadId = 801005,
            HeadFrameId = 802003,
            Level = 31,
            PowerAll = 4820,
            IsFriend = true,
            IntimacyLevel = 3,
        };
}
