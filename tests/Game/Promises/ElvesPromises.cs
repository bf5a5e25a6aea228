using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class ElvesPromises : Promises
{
    private const int c_Third = 100503;

    public ElvesPromises()
    {
        Begins(static player =>
        {
            player.Give(c_Third, 2, new CommonMap.RESOURCE());
            player.Give(ThingId.Bow, 3, new CommonMap.RESOURCE());
        });
        Follows(UIFormId.ElfListForm, static (player, gains) => player.Give(c_Third, 1, gains));
        Follows(UIFormId.ElfDetailForm, static (player, gains) => player.Give(ThingId.Bow, 1, gains), static object? () =>
        {
            ElfListManager.Instance.LookAt(Chain.Petalpip);
            return null;
        }, "Favour");
        Keeps("the elves", static () => ElfMgr.Instance.AllElfDic.Values.Select(static elf => (elf.ElfServerId, elf.DRElf.ID, elf.ElfDressId)));
        Keeps("friendships", static () => ElfListManager.Instance.ChainElfFavorServerData.Values);
    }
}
