/*
 * Keeps which clothes and elf dresses a player has, which are worn and which haven't been looked
 * at yet, all in one WardrobeData. The OnGive handlers add what is new and pay coins for
 * duplicates. PutOn and DressElves change what is worn, but only among things the player has.
 * Describe sends the state at the login, and the catalogue reads it through Of and Collected. Code
 * that relies on the first suit must get the data with Of, because a plain Get leaves an empty
 * wardrobe empty.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>Clothes and gestures of the player's figure, and dresses of the elves.</summary>
internal sealed class Wardrobe : Feature
{
    private const int c_Worn = 1;
    private const int c_CoinsForDuplicate = 10;

    public Wardrobe()
    {
        OnLogin(Describe);
        // A suit is handled as the list of its pieces, so a suit of which the player has some
        // pieces brings coins for those and adds the others.
        OnGive(ConfigIdType.ClothItemId, static (player, id, _, resource) => GivePieces(player, [id], resource));
        OnGive(ConfigIdType.ClothSuitId, static (player, suit, _, resource) => GivePieces(player, PiecesOf(suit), resource));
        OnGive(
            ConfigIdType.ElfClothId,
            static (player, id, _, resource) =>
            {
                var data = Of(player);
                // A second copy becomes coins. An id that isn't in the table is dropped without an
                // error and must not get into Dresses, because DressElves looks its dresses up in
                // the table directly.
                if (data.Dresses.Contains(id))
                {
                    player.Give((int)CurrencyType.ElfClothCoin, c_CoinsForDuplicate, resource);
                }
                else if (World.Tables.DTElfCloth.GetOrDefault(id) != null)
                {
                    data.Dresses.Add(id);
                    data.Unseen.Add(id);
                    resource.AddElfDress.Add(new ELF_DRESS_INFO { ItemId = id });
                }
            }
        );
        OnCommand<C_USER_PROTAGONIST_SET_DRESS, S_USER_PROTAGONIST_SET_DRESS>(PutOn, GameFunctionType.RoleDress);
        OnCommand<C_USER_PROTAGONIST_SET_DRESS_READ, S_USER_PROTAGONIST_SET_DRESS_READ>(
            static (player, request) =>
            {
                // Unseen holds both pieces and elf dresses, so this one command serves both. An id
                // that isn't in it changes nothing and gets the same reply.
                Of(player).Unseen.Remove(request.DressId);
                return new S_USER_PROTAGONIST_SET_DRESS_READ { IsRead = 1, DressId = request.DressId };
            }
        );
        OnCommand<C_ELF_DRESS_UPDATE, S_ELF_DRESS_UPDATE>(DressElves, GameFunctionType.ElfDress);
    }

    /// <summary>The player's clothes. All players begin with one suit.</summary>
    public static WardrobeData Of(Player player)
    {
        var data = player.Get<WardrobeData>();
        // No pieces at all is the sign of a new player. The first suit is added here without
        // GivePieces, so it is worn at once and isn't marked as unseen.
        if (data.Pieces.Count == 0)
        {
            foreach (int piece in PiecesOf(DressRules.FirstSuit(World.Tables)))
            {
                data.Pieces.Add(piece);
                data.Worn[World.Tables.DTClothItem[piece].ClothType] = piece;
            }
        }

        return data;
    }

    /// <summary>Everything that counts for the catalogue: single pieces, complete suits, and dresses of elves.</summary>
    public static IEnumerable<int> Collected(WardrobeData data) =>
        Known(data)
            .Select(static piece => piece.ItemID)
            .Concat(Known(data).Select(static piece => piece.SuitID).Distinct().Where(suit => IsWhole(data, suit)))
            .Concat(data.Dresses);

    /// <summary>The player's elves with their dresses, as visitors see them.</summary>
    public static IEnumerable<ELF> DressedElves(Player who)
    {
        // The first suit doesn't matter for elves, so a plain Get is enough. An elf with a dress
        // is copied, so that the DressId gets into the message and not into the player's own data.
        var worn = who.Get<WardrobeData>().Dressed;
        return who.Data.Elfs.Select(elf => worn.TryGetValue(elf.ElfId, out int dress) ? new ELF(elf) { DressId = dress } : elf);
    }

    /// <summary>What the client is told at the login.</summary>
    private static void Describe(Player player, User.S_INIT_USER_INFO info)
    {
        // Of comes first, so that a new player already has the first suit in this message.
        var data = Of(player);
        info.DressInitialSetSuitId = DressRules.FirstSuit(World.Tables);
        info.DressInfo.AddRange(
            Known(data)
                .Select(piece => new DRESS_INFO
                {
                    ItemId = piece.ItemID,
                    ClothType = piece.ClothType,
                    Status = data.Worn.Values.Contains(piece.ItemID) ? c_Worn : 0,
                    IsRead = data.Unseen.Contains(piece.ItemID) ? 0 : 1,
                })
        );
        // ClothType carries the ids of the elves who wear the dress. Several elves can wear the
        // same one, and entries of elves whom the player no longer has are left out.
        info.ElfDressInfo.AddRange(
            data.Dresses.Select(dress => new ELF_DRESS_INFO
            {
                ItemId = dress,
                IsRead = data.Unseen.Contains(dress) ? 0 : 1,
                ClothType =
                {
                    data
                        .Dressed.Where(each => each.Value == dress && player.Data.Elfs.Any(elf => elf.ElfId == each.Key))
                        .Select(static each => each.Key),
                },
            })
        );
    }

    // The player may have clothes that only another version has.
    private static IEnumerable<DRClothItem> Known(WardrobeData data) =>
        data.Pieces.Select(World.Tables.DTClothItem.GetOrDefault).OfType<DRClothItem>();

    /// <summary>
    /// An unknown suit gives an empty array, so giving such a suit does nothing.
    /// </summary>
    private static int[] PiecesOf(int suit) =>
        [.. World.Tables.DTClothItem.DataList.Where(row => row.SuitID == suit).Select(static row => row.ItemID)];

    /// <summary>
    /// All is true for an empty array, so this may only be asked for a suit that has pieces in the
    /// table. The callers keep to that by taking the suit from a known piece.
    /// </summary>
    private static bool IsWhole(WardrobeData data, int suit) => PiecesOf(suit).All(data.Pieces.Contains);

    // Gives clothes. A suit that is complete now is reported too, for its page in the catalogue. Pieces that the player already has bring coins.
    private static void GivePieces(Player player, int[] pieces, RESOURCE resource)
    {
        var data = Of(player);
        // Ids that aren't in the table bring neither a piece nor coins.
        int[] known = [.. pieces.Where(static id => World.Tables.DTClothItem.GetOrDefault(id) != null)];
        // Must be worked out before Pieces grows, or else nothing would count as new.
        int[] added = [.. known.Except(data.Pieces)];
        data.Pieces.AddRange(added);
        data.Unseen.AddRange(added);
        resource.AddUserDress.AddRange(
            added.Select(static id => new DRESS_INFO { ItemId = id, ClothType = World.Tables.DTClothItem[id].ClothType })
        );
        // Runs after the new pieces are in data.Pieces, because IsWhole has to see them. Only
        // suits of added pieces are looked at, so a suit that was complete before isn't reported
        // again.
        resource.AddUserDress.AddRange(
            added
                .Select(static id => World.Tables.DTClothItem[id].SuitID)
                .Distinct()
                .Where(suit => IsWhole(data, suit))
                .Select(static suit => new DRESS_INFO { ItemId = suit })
        );
        // With 5 known pieces of which 3 are new, the other 2 bring 2 * 10 = 20 coins.
        if (added.Length < known.Length)
        {
            player.Give((int)CurrencyType.PlayerClothCoin, (known.Length - added.Length) * c_CoinsForDuplicate, resource);
        }
    }

    private static S_USER_PROTAGONIST_SET_DRESS PutOn(Player player, C_USER_PROTAGONIST_SET_DRESS request)
    {
        var data = Of(player);
        // The position in this array stands for the type of clothes: index 0 is type 1, and index
        // 5 is type 6. The ids must stay in this order, here and in the reply.
        int[] outfit = DressRules.Outfit(
            World.Tables,
            data.Worn,
            [request.FaceId, request.HairstyleId, request.ClothingId, request.ShoeId, request.HairDecorationId, request.HandheldObjectId]
        );
        for (int i = 0; i < outfit.Length; i++)
        {
            // Every position is checked before Worn is cleared, so a refusal leaves the old outfit
            // as it was. 0 means that nothing is worn there and passes. Any other id must be a
            // piece the player has, of the type that belongs to the position, so index 3 only
            // takes type 4.
            Refused.Unless(
                outfit[i] == 0 || data.Pieces.Contains(outfit[i]) && World.Tables.DTClothItem[outfit[i]].ClothType == i + 1,
                Refusal.Mismatch,
                $"The player doesn't have {outfit[i]}, or can't wear it as type {i + 1}."
            );
        }

        data.Worn.Clear();
        for (int i = 0; i < outfit.Length; i++)
        {
            // Empty positions get no entry, so the values of Worn are real pieces only.
            if (outfit[i] != 0)
            {
                data.Worn[i + 1] = outfit[i];
            }
        }

        // Comes after Worn is filled, so that the others are told about the new outfit and not the
        // old one.
        Avatars.PushDressChange(player);
        return new S_USER_PROTAGONIST_SET_DRESS
        {
            FaceId = outfit[0],
            HairstyleId = outfit[1],
            ClothingId = outfit[2],
            ShoeId = outfit[3],
            HairDecorationId = outfit[4],
            HandheldObjectId = outfit[5],
        };
    }

    // Elves that can't be dressed now are left out, and the others are dressed.
    private static S_ELF_DRESS_UPDATE DressElves(Player player, C_ELF_DRESS_UPDATE request)
    {
        var data = Of(player);
        var reply = new S_ELF_DRESS_UPDATE();
        // Dresses are taken off first. An elf named in both lists has no dress left when the
        // second loop comes to it, so the old dress is reported only once.
        foreach (var taken in request.TakeOffDressElfIdData)
        {
            if (IsFree(taken.ElfId) && data.Dressed.TryGetValue(taken.ElfId, out int worn))
            {
                data.Dressed.Remove(taken.ElfId);
                reply.TakeOffDressElfIdData.Add(new TAKE_OFF_DRESS { ElfId = taken.ElfId, DressId = worn });
            }
        }

        foreach (var change in request.WearDressData)
        {
            // The order of the checks matters. IsFree makes sure that the elf is one of the
            // player's before it is looked up, and Contains that the player has the dress before
            // the table is read.
            if (
                !IsFree(change.ElfId)
                || !data.Dresses.Contains(change.DressId)
                || !DressRules.Fits(
                    World.Tables.DTElfCloth[change.DressId],
                    World.Tables.DTElfConfig[Elves.Get(player, change.ElfId).ConfigId ?? 0]
                )
            )
            {
                continue;
            }

            // A dress that is replaced directly is reported as taken off too.
            if (data.Dressed.TryGetValue(change.ElfId, out int former))
            {
                reply.TakeOffDressElfIdData.Add(new TAKE_OFF_DRESS { ElfId = change.ElfId, DressId = former });
            }

            data.Dressed[change.ElfId] = change.DressId;
            reply.WearDressData.Add(change);
        }

        // A message with nothing in it has the size 0. An empty request therefore gets an empty
        // reply, while a request that changes nothing is refused.
        Refused.Unless(
            reply.CalculateSize() > 0 || request.CalculateSize() == 0,
            Refusal.NotNow,
            "None of these elves can change its dress now."
        );
        return reply;

        // False for an elf who is interacting, and also for an id that isn't among the player's
        // elves.
        bool IsFree(string elfId) => player.Data.Elfs.Any(elf => elf.ElfId == elfId && elf.Action != Elves.Interacting);
    }
}
