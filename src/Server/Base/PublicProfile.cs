using System.Collections;
using Google.Protobuf.Collections;

namespace Vantry.Server;

/// <summary>What people see of each other. Lists, chats and rankings have message types of their own, whose fields have the same names.</summary>
internal sealed class PublicProfile : Feature
{
    public PublicProfile()
    {
        AddProfileField("userId", static (who, _) => who.UserId);
        AddProfileField("nickName", static (who, to) => NameOf(who, to));
        AddProfileField("level", static (who, _) => who.Data.Level);
        AddProfileField("headId", static (who, _) => MarkOf(who, UserPersonalityType.Head));
        AddProfileField("headFrameId", static (who, _) => MarkOf(who, UserPersonalityType.HeadFrame));
        AddProfileField("epithetId", static (who, _) => MarkOf(who, UserPersonalityType.Epithet));
        AddProfileField("powerAll", static (who, _) => Purses.PowerOf(who));
        // With what houses add to it, as on the player's own island.
        AddProfileField("comfort", static (who, _) => Neighbours.Contains(who.UserId) ? who[CurrencyType.Comfort] : Street.ComfortOf(who));
        AddProfileField("handbookPoint", static (who, _) => who[CurrencyType.HandbookPoint]);
        AddProfileField("offlineTime", static (who, _) => who.IsOnline ? 0 : who.Data.LastSeenAt);
        AddProfileField("dressIds", static (who, _) => DressOf(who));
        AddProfileField(
            "elfFavorAll",
            static (who, _) => Neighbours.Contains(who.UserId) ? Neighbours.GrowthOf(who).Favour : ElfFriends.FavorOfAll(who)
        );
        AddProfileField(
            "mapPlotCount",
            static (who, _) => Neighbours.Contains(who.UserId) ? Neighbours.GrowthOf(who).Plots : who.Island.LivingTileCount
        );
        AddProfileField("showElfConfigIds", static (who, _) => who.Data.ShownElfs);
    }

    /// <summary>The name of a player or neighbour. Players who haven't chosen one yet are called by their number.</summary>
    public static string NameOf(Player who, Player to) =>
        Neighbours.Contains(who.UserId) ? to.Text($"Neighbours/{who.UserId}")
        : who.Data.NickName != "" ? who.Data.NickName
        : to.Text("Neighbours/Nameless", who.UserId);

    public static IEnumerable<int> DressOf(Player who) =>
        Neighbours.Contains(who.UserId) ? Neighbours.RowOf(who.UserId).Dress : Wardrobe.Of(who).Worn.Values;

    /// <summary>The player or neighbour whom a request names. Refuses if there is none, and for the town.</summary>
    /// <param name="isToChange">False for somebody who is only looked at: see <see cref="People.Peek"/>.</param>
    public static Player GetPlayer(Player player, int id, bool isToChange = true) =>
        (id > 0 ? player.People.Find(id, isToChange) : null) ?? throw new Refused(Refusal.Mismatch, $"There is no player {id}.");

    /// <summary>Fills all fields of a message that describe a person.</summary>
    public static T Fill<T>(T message, Player who, Player to)
        where T : IMessage<T>
    {
        foreach (var (name, field) in message.FieldsOf())
        {
            if (ProfileFieldOf(name) is not { } show)
            {
                continue;
            }

            object value = show(who, to);
            if (field.GetValue(message) is IList list)
            {
                foreach (int number in (IEnumerable<int>)value)
                {
                    list.Add(list is RepeatedField<uint> ? (uint)number : number);
                }
            }
            else
            {
                field.SetValue(message, value);
            }
        }

        return message;
    }

    private static int MarkOf(Player who, UserPersonalityType type)
    {
        if (!Neighbours.Contains(who.UserId))
        {
            return PlayerMarks.Of(who.Data).FirstOrDefault(mark => mark.Type == (int)type && mark.Status == 1)?.PersonalityId ?? 0;
        }

        var row = Neighbours.RowOf(who.UserId);
        return type switch
        {
            UserPersonalityType.Head => row.Head,
            UserPersonalityType.HeadFrame => row.Frame,
            _ => row.Epithet,
        };
    }
}
