/*
 * Registers, in one constructor, what must hold for elves: the setup gives two of one elf and
 * three bows, two forms must follow a further gain while open, and elves and friendships must
 * survive a new login.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class ElvesPromises : Promises
{
    private const int c_Elf = 100503;

    public ElvesPromises()
    {
        AddSetup(static player =>
        {
            player.Give(c_Elf, 2, new CommonMap.RESOURCE());
            player.Give(ThingId.Bow, 3, new CommonMap.RESOURCE());
        });
        ExpectFormUpdate(UIFormId.ElfListForm, static (player, gains) => player.Give(c_Elf, 1, gains));
        ExpectFormUpdate(
            UIFormId.ElfDetailForm,
            static (player, gains) => player.Give(ThingId.Bow, 1, gains),
            static object? () =>
            {
                // The function is asked before the form opens, to choose the chain; its null is
                // then what the form is opened with.
                ElfListManager.Instance.SelectChain(Chain.Petalpip);
                return null;
            },
            "Favour"
        );
        ExpectStateKept(
            "the elves",
            static () => ElfMgr.Instance.AllElfDic.Values.Select(static elf => (elf.ElfServerId, elf.DRElf.ID, elf.ElfDressId))
        );
        ExpectStateKept("friendships", static () => ElfListManager.Instance.ChainElfFavorServerData.Values);
    }
}
