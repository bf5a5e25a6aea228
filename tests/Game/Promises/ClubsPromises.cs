using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>A club of the player's own, and what its members do there.</summary>
internal sealed class ClubsPromises : Promises
{
    private const int c_Guest = 900005;
    private const string c_Name = "Kettle";

    private static SocialClubMgr Clubs => SocialClubMgr.Instance;

    public ClubsPromises()
    {
        // Everything below goes on there.
        Follows(UIFormId.UserInfoForm, static (player, _) =>
        {
            if (Vantry.Server.Clubs.Of(player) == null)
            {
                player[CurrencyType.Diamond] += World.Tables.DTGlobalConstant.Data.CreateGuildCost;
                Ask(player, new Club.C_CREATE_CLUB { Name = c_Name, BadgeId = 1, ApplyType = ClubRules.AtOnce });
            }
            player.Pushes.Add(new Club.S_CLUB_AUTH_ALLOW { ClubId = Vantry.Server.Clubs.Of(player)!.Id, Name = c_Name });
        });
        Follows(UIFormId.SocialClubMainForm, Join);
        Follows(UIFormId.SocialClubListForm, Join);
        Follows(UIFormId.SocialClubListForm, static (player, _) =>
        {
            var guest = player.People[c_Guest];
            Part(guest);
            Vantry.Server.Clubs.Of(player)!.Joining = ClubRules.WhenAsked;
            Ask(guest, new Club.C_CLUB_APPLY { ClubId = Vantry.Server.Clubs.Of(player)!.Id });
        }, tab: "Knocking");
        Follows(UIFormId.SocialClubUpgradeForm, static (player, _) =>
        {
            var member = player.People[Vantry.Server.Clubs.Of(player)!.Members.First(static member => Neighbours.Are(member.UserId)).UserId];
            member[CurrencyType.Wood] = 900;
            Ask(member, new Club.C_CLUB_DONATE { DonateId = 1 });
        });
        Keeps("the club", static () => Clubs.SelfClubInfo?.UserList.Select(static member => (member.UserId, member.Position)) ?? []);
    }

    private static void Join(Player player, CommonMap.RESOURCE gains)
    {
        var club = Vantry.Server.Clubs.Of(player)!;
        var next = player.People[Neighbours.Ids.First(id => Vantry.Server.Clubs.Find(club, id) == null)];
        Part(next);
        Ask(next, new Club.C_CLUB_APPLY { ClubId = club.Id });
    }

    // Whoever belongs somewhere leaves first.
    private static void Part(Player who)
    {
        if (Vantry.Server.Clubs.Of(who) is { } club)
        {
            club.Members.Remove(Vantry.Server.Clubs.Find(club, who.UserId));
        }
    }

    private static void Ask(Player player, IMessage request) => Vantry.Server.Feature.Answer(player, MessageTypes.IdOf(request.GetType()), request.ToByteArray());
}
