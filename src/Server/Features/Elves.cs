/*
 * Gives elves to a player: the handler for elf IDs calls Add once for each elf counted, and Add
 * stores it, reports its level, and returns it for the reply.
 */
namespace Vantry.Server;

/// <summary>The elves that live with a player.</summary>
internal sealed class Elves : Feature
{
    public Elves() => Gives(ConfigIdType.ElfId, static (player, id, count, resource) =>
    {
        for (int i = 0; i < count; i++)
        {
            resource.AddElf.Add(Add(player, id));
        }
    });

    public static ELF Add(Player player, int id)
    {
        var elf = new ELF { ElfId = player.NewId(), ConfigId = id, Capacity = World.Tables.DTElfConfig.Get(id).WorkCapacity };
        player.Data.Elfs.Add(elf);
        player.Did(Condition.ElfLevel, World.Tables.DTElfConfig.Get(id).Level);
        return elf;
    }
}
