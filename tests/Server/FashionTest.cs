/*
 * Checks how clothes, elf dresses and stickers are gained, worn and replaced by other goods when
 * the player has them already. Most tests first obtain things through the private Give, which
 * returns what that one gift brought, and then send requests through Ask. Instead reduces such a
 * gain to pairs of prop id and quantity, so that compensation can be compared directly.
 */
using CommonMap;
using GameExpand;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Clothes of players and elves, and the rewards of the catalogue.</summary>
public sealed class FashionTest : PlayerTest
{
    /// <summary>
    /// A suit: giving it brings the pieces that are still missing and then the suit itself. The
    /// apron below is one of its pieces.
    /// </summary>
    private const int c_Baker = 850002;
    private const int c_Apron = 840203;
    private const int c_Frock = 1100501;
    private const int c_OtherFrock = 1100201;
    /// <summary>
    /// The same kind in two sizes: the frock fits this one but not the small one.
    /// </summary>
    private const int c_Petalpip = 100506;
    private const int c_Small = 100505;

    public FashionTest()
        : base(GameFunctionType.ElfDress) { }

    [Fact]
    public void A_suit_is_found_with_its_last_piece_and_pays_once()
    {
        var claim = new C_GET_HANDBOOK_UNLOCK_REWARD
        {
            HandbookType = 2,
            Type = "1",
            ConfigIds = { c_Baker },
        };
        Assert.Equal([c_Apron], Give(c_Apron).AddUserDress.Select(static dress => dress.ItemId));
        Assert.Throws<Refused>(() => Ask<S_GET_HANDBOOK_UNLOCK_REWARD>(claim));
        // The suit has six pieces. The apron is there already, so five pieces and the suit itself
        // make six entries, with the suit last.
        var rest = Give(c_Baker).AddUserDress.Select(static dress => dress.ItemId).ToArray();
        Assert.Equal((6, c_Baker), (rest.Length, rest[^1]));
        Assert.DoesNotContain(c_Apron, rest);
        // For clothes that the player already has there is chalk, for each piece.
        Assert.Equal([(42, 10)], Instead(Give(c_Apron)));
        var again = Give(c_Baker);
        Assert.Empty(again.AddUserDress);
        // Six pieces at 10 each. The quantity is what this gift brought and not the total, which
        // would be 70 with the 10 from the apron before.
        Assert.Equal([(42, 60)], Instead(again));
        var paid = Ask<S_GET_HANDBOOK_UNLOCK_REWARD>(claim).Resource.ChangeCurrency;
        Assert.Equal((20, 20), (paid.Diamond, paid.DressHandbookPoint));
        // Claiming again isn't refused but pays nothing, unlike the level reward below, whose
        // repetition is refused.
        Assert.Null(Ask<S_GET_HANDBOOK_UNLOCK_REWARD>(claim).Resource.ChangeCurrency);

        var level = new C_GET_HANDBOOK_LEVEL_REWARD { HandbookType = 2 };
        Assert.Throws<Refused>(() => Ask<S_GET_HANDBOOK_LEVEL_REWARD>(level));
        m_Player[CurrencyType.ClothbookPoint] = 130;
        Assert.Equal(1, Ask<S_GET_HANDBOOK_LEVEL_REWARD>(level).UserDressHandbookLevel);
        Assert.Throws<Refused>(() => Ask<S_GET_HANDBOOK_LEVEL_REWARD>(level));
    }

    [Fact]
    public void Nobody_wears_what_isnt_there_or_belongs_elsewhere()
    {
        Assert.Throws<Refused>(() => Ask<S_USER_PROTAGONIST_SET_DRESS>(new C_USER_PROTAGONIST_SET_DRESS { ClothingId = c_Apron }));
        Give(c_Apron);
        // The apron is owned now, so this refusal is about the slot: it is clothing and no shoe.
        Assert.Throws<Refused>(() => Ask<S_USER_PROTAGONIST_SET_DRESS>(new C_USER_PROTAGONIST_SET_DRESS { ShoeId = c_Apron }));
        var worn = Ask<S_USER_PROTAGONIST_SET_DRESS>(new C_USER_PROTAGONIST_SET_DRESS { ClothingId = c_Apron });
        // The request names only the clothing; the face is filled in by the server and the empty
        // hand stays 0.
        Assert.Equal((840101, c_Apron, 0), (worn.FaceId, worn.ClothingId, worn.HandheldObjectId));
    }

    [Fact]
    public void A_dress_fits_large_elves_of_its_kind_and_comes_off_for_another()
    {
        Give(c_Frock);
        Give(c_OtherFrock);
        Assert.Empty(Give(c_Frock + 1).AddElfDress);
        var again = Give(c_Frock);
        Assert.Empty(again.AddElfDress);
        Assert.Equal([(43, 10)], Instead(again));
        string large = Give(c_Petalpip).AddElf[0].ElfId;
        string small = Give(c_Small).AddElf[0].ElfId;
        C_ELF_DRESS_UPDATE Wear(int dress, params string[] elves) =>
            new() { WearDressData = { elves.Select(elf => new WEAR_DRESS { ElfId = elf, DressId = dress }) } };
        // A dress of another kind refuses the whole request, whereas an elf that is too small or
        // unknown is just left out of the reply below.
        Assert.Throws<Refused>(() => Ask<S_ELF_DRESS_UPDATE>(Wear(c_OtherFrock, large, small)));
        Assert.Equal(
            [large],
            Ask<S_ELF_DRESS_UPDATE>(Wear(c_Frock, small, large, "nobody")).WearDressData.Select(static wear => wear.ElfId)
        );
        // Visitors see the dress, but the elf's record doesn't change.
        Assert.Equal([c_Frock], Wardrobe.DressedElves(m_Player).Select(static elf => elf.DressId).Where(static dress => dress != 0));
        Assert.DoesNotContain(m_Player.Data.Elfs, static elf => elf.DressId != 0);
        // Even when the elf is given the frock that it already wears, the reply lists that frock
        // as taken off.
        Assert.Equal(c_Frock, Assert.Single(Ask<S_ELF_DRESS_UPDATE>(Wear(c_Frock, large)).TakeOffDressElfIdData).DressId);
    }

    [Fact]
    public void A_sticker_that_is_there_already_pays_a_sixth_of_its_price()
    {
        const int sticker = 810203;
        Assert.Equal([sticker], Give(sticker).AddUserEmoji);
        var again = Give(sticker);
        Assert.Equal((0, 8), (again.AddUserEmoji.Count, again.ChangeCurrency.Diamond));
    }

    private static IEnumerable<(int, int)> Instead(RESOURCE gains) => gains.ChangeProps.Select(static prop => (prop.PropId, prop.Quantity));

    /// <summary>
    /// Uses a fresh RESOURCE for each gift, so the result holds nothing from earlier ones.
    /// </summary>
    private RESOURCE Give(int id)
    {
        var resource = new RESOURCE();
        m_Player.Give(id, 1, resource);
        return resource;
    }
}
