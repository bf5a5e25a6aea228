/*
 * Registers what a club's forms must show while its members come, leave and give. The first
 * expectation founds the club, and the later ones rely on it being there, so their order matters.
 * Other people act through Ask, which puts their requests to the server, and Knock brings a new
 * guest to the door. What the player does himself goes through the game's managers.
 */
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>A club of the player's own, and what its members do there.</summary>
internal sealed class ClubsPromises : Promises
{
    private const int c_Rope = 20103;
    /// <summary>
    /// Decides between joining and leaving. With 2 members somebody joins and makes it 3; at the
    /// next update there are 3, so the last one leaves.
    /// </summary>
    private const int c_MinMembers = 3;
    private const string c_Name = "Kettle";

    /// <summary>
    /// Hides the server's class of the same name in here, which is why that one is written with its
    /// full namespace.
    /// </summary>
    private static SocialClubMgr Clubs => SocialClubMgr.Instance;

    public ClubsPromises()
    {
        AddSetup(static player => (player[CurrencyType.DonateCoin], player[CurrencyType.Wood]) = (50, 900));
        // Everything below goes on there.
        ExpectFormUpdate(
            UIFormId.UserInfoForm,
            static (player, _) =>
            {
                // The update may run again, so the club is founded only if there is none. The
                // price is added to the player's diamonds first, so the founding doesn't depend on
                // what he had.
                if (Vantry.Server.Clubs.Of(player) == null)
                {
                    player[CurrencyType.Diamond] += World.Tables.DTGlobalConstant.Data.CreateGuildCost;
                    Ask(
                        player,
                        new Club.C_CREATE_CLUB
                        {
                            Name = c_Name,
                            BadgeId = 1,
                            ApplyType = ClubRules.JoinAtOnce,
                        }
                    );
                }

                // Sent on each run, also when the club was there already, so the open form always
                // gets something to react to.
                player.Pushes.Add(new Club.S_CLUB_AUTH_ALLOW { ClubId = Vantry.Server.Clubs.Of(player)!.Id, Name = c_Name });
            }
        );
        ExpectFormUpdate(UIFormId.SocialClubMainForm, static (player, _) => Knock(player, ClubRules.JoinAtOnce));
        ExpectFormUpdate(
            UIFormId.SocialClubListForm,
            static (player, _) =>
            {
                var club = Vantry.Server.Clubs.Of(player)!;
                if (club.Members.Count < c_MinMembers)
                {
                    Knock(player, ClubRules.JoinAtOnce);
                }
                else
                {
                    Ask(player.People[club.Members[^1].UserId], new Club.C_CLUB_LEAVE());
                }
            }
        );
        // With this door the guest doesn't join but stays an applicant, which is what the tab has
        // to show.
        ExpectFormUpdate(UIFormId.SocialClubListForm, static (player, _) => Knock(player, ClubRules.JoinByApplication), tab: "Requests");
        ExpectFormUpdate(
            UIFormId.SocialClubUpgradeForm,
            static (player, _) =>
            {
                // Needs a guest who has joined: in a club of one, the last member would be the
                // player himself.
                var member = player.People[Vantry.Server.Clubs.Of(player)!.Members[^1].UserId];
                // Set anew each time, so that an earlier gift can't leave the member with too
                // little wood.
                member[CurrencyType.Wood] = 900;
                Ask(member, new Club.C_CLUB_DONATE { DonateId = 1 });
            }
        );
        ExpectFormUpdate(
            UIFormId.SocialClubExchangeForm,
            static () => ExchangeMgr.Instance.C_GET_STORE_SHOP_BUY(c_Rope, 2),
            "Club shop",
            UIFormId.SocialClubMainForm
        );
        ExpectRetryWorks(
            UIFormId.SocialClubDevoteForm,
            "200",
            static () => GameResourceMgr.GetResourceNum((int)CurrencyType.DonateCoin),
            tab: "Give",
            from: UIFormId.SocialClubMainForm
        );
        // Without a club the state is empty instead of an error.
        ExpectStateKept(
            "the club",
            static () => Clubs.SelfClubInfo?.UserList.Select(static member => (member.UserId, member.Position)) ?? []
        );
    }

    // Somebody who is nobody's president leaves another club first.
    private static void Knock(Player player, int door)
    {
        // The player must have a club already. The door is set on each call, so a value left by an
        // earlier Knock doesn't matter.
        var club = Vantry.Server.Clubs.Of(player)!;
        club.Joining = door;
        // Somebody who has joined is passed over by other != club, and an applicant because he has
        // no club any more, so each call finds another guest. First throws when no neighbour is
        // left who fits.
        var guest = Neighbours
            .Ids.Select(id => player.People[id])
            .First(each =>
                Conditions.IsOpen(each, GameFunctionType.SocialClub)
                && Vantry.Server.Clubs.Of(each) is { } other
                && other != club
                && Vantry.Server.Clubs.Find(other, each.UserId)!.Position == ClubRules.Member
            );
        Ask(guest, new Club.C_CLUB_LEAVE());
        Ask(guest, new Club.C_CLUB_APPLY { ClubId = club.Id });
    }

    /// <summary>
    /// The first argument is the one who asks, often not the player under test. The request is
    /// handed over as a message id and bytes, so the server has to find and read it by itself.
    /// </summary>
    private static void Ask(Player player, IMessage request) =>
        Vantry.Server.Feature.Answer(player, MessageTypes.IdOf(request.GetType()), request.ToByteArray());
}
