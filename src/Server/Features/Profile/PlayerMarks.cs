/*
 * Keeps heads, frames and titles in PlayerData.Personalities, and sticker ids in Emojis. Gifts
 * arrive through the handlers that the constructor registers, while a login goes through AtLogin
 * and Of, which fill in defaults and drop what has expired before the list is read. An
 * ExpirationTime of 0 means that a mark lasts for good; any other value is the moment it ends.
 * PutOn takes off the worn mark of the same type before it puts on another.
 */
namespace Vantry.Server;

/// <summary>Heads, frames and titles, of which a player wears one each, and stickers.</summary>
internal sealed class PlayerMarks : Feature
{
    private const int c_Worn = 1;
    private const int c_GrownUpLevel = 3;
    private const int c_DiamondsForDuplicate = 8;

    public PlayerMarks()
    {
        // Instead of what the player already has for good, there are diamonds.
        OnGive(
            ConfigIdType.UserPersonalityId,
            static (player, id, _, resource) =>
            {
                // A mark with an end doesn't match, so getting it again goes on to Add, which
                // starts its time anew.
                if (Find(player.Data, id) is { ExpirationTime: 0 })
                {
                    player.Give((int)CurrencyType.Diamond, c_DiamondsForDuplicate, resource);
                    return;
                }

                resource.AddUserPersonality.Add(Add(player.Data, id));
            }
        );
        OnGive(
            ConfigIdType.EmojiId,
            static (player, id, _, resource) =>
            {
                if (player.Data.Emojis.Contains(id))
                {
                    player.Give((int)CurrencyType.Diamond, c_DiamondsForDuplicate, resource);
                    return;
                }

                player.Data.Emojis.Add(id);
                resource.AddUserEmoji.Add(id);
            }
        );
    }

    /// <summary>The player's marks. All players have a default one of each kind.</summary>
    public static IReadOnlyList<PERSONALITY> Of(PlayerData data)
    {
        var constants = World.Tables.DTGlobalConstant.Data;
        foreach (int id in (ReadOnlySpan<int>)[constants.DefaultHeadID, constants.DefaultHeadFrameID, constants.DefaultEpithet])
        {
            if (Find(data, id) == null)
            {
                // A new default is worn only if nothing else of its type is, so it doesn't replace
                // the player's choice.
                Add(data, id).Status = Worn(data, TypeOf(id)) == null ? c_Worn : 0;
            }
        }

        // A 0 stays 0 here. A mark with a life span of 100, received at 1000, ends at 1100; if the
        // clock now says 500, that is cut to 600. One with an end whose row is no longer in the
        // table is cut to now, and the next loop removes it.
        foreach (var mark in data.Personalities)
        {
            // If the clock was set back, a mark doesn't last longer than its usual time.
            mark.ExpirationTime = Math.Min(
                mark.ExpirationTime,
                World.Now + (World.Tables.DTUserPersonality.GetOrDefault(mark.PersonalityId)?.LifeSpan ?? 0)
            );
        }

        // The array is needed because the loop removes from the list that the query reads.
        foreach (
            var expired in data.Personalities.Where(static mark => mark.ExpirationTime > 0 && mark.ExpirationTime <= World.Now).ToArray()
        )
        {
            data.Personalities.Remove(expired);
            if (expired.Status == c_Worn)
            {
                // The client falls back to the default mark in the same way.
                data.Personalities.First(mark => mark.Type == expired.Type && mark.ExpirationTime == 0).Status = c_Worn;
            }
        }

        return data.Personalities;
    }

    /// <summary>The player's marks at a login, when the player gets the heads of all elves that have grown up so far.</summary>
    public static IReadOnlyList<PERSONALITY> AtLogin(Player player)
    {
        // This is the stored list itself, so the heads added below are in the result too.
        var marks = Of(player.Data);
        var grownUp = player
            .Get<ElvesData>()
            .Species.Where(static kind => kind.Value.MaxElfLevel >= c_GrownUpLevel)
            .Select(static kind => $"Elf/{kind.Key}")
            .ToHashSet();
        foreach (
            var head in World.Tables.DTUserPersonality.DataList.Where(row =>
                row.PersonalityType == UserPersonalityType.Head && grownUp.Contains(row.Prefab)
            )
        )
        {
            Add(player.Data, head.ID);
        }

        return marks;
    }

    /// <summary>
    /// Returns the mark that exists, or a new one that isn't worn yet. Time starts again from now
    /// and doesn't add up: with a life span of 100, gifts at 1000 and 1050 end at 1150.
    /// </summary>
    public static PERSONALITY Add(PlayerData data, int id)
    {
        var mark = Find(data, id);
        if (mark == null)
        {
            mark = new PERSONALITY { PersonalityId = id, Type = TypeOf(id) };
            data.Personalities.Add(mark);
        }

        int lifeSpan = World.Tables.DTUserPersonality.Get(id).LifeSpan;
        mark.ExpirationTime = lifeSpan > 0 ? World.Now + lifeSpan : 0;
        return mark;
    }

    /// <summary>
    /// A mark that has expired but is still in the list is refused like one that is missing.
    /// </summary>
    public static void PutOn(PlayerData data, int id)
    {
        var chosen = Find(data, id);
        Refused.Unless(
            chosen is { ExpirationTime: 0 } || chosen?.ExpirationTime > World.Now,
            Refusal.Mismatch,
            $"The player doesn't own {id}."
        );
        if (Worn(data, chosen!.Type) is { } before)
        {
            before.Status = 0;
        }

        chosen.Status = c_Worn;
    }

    private static int TypeOf(int id) => (int)World.Tables.DTUserPersonality.Get(id).PersonalityType;

    private static PERSONALITY? Find(PlayerData data, int id) => data.Personalities.FirstOrDefault(mark => mark.PersonalityId == id);

    private static PERSONALITY? Worn(PlayerData data, int type) =>
        data.Personalities.FirstOrDefault(mark => mark.Type == type && mark.Status == c_Worn);
}
