namespace Vantry.Game;

/// <summary>The parameters of the page for an entry of the catalogue.</summary>
/// <param name="ConfigId">A suit, a dress for elves, or an elf.</param>
/// <param name="ElfChainId">The chain of elves that the dress belongs to; 0 for a suit.</param>
/// <param name="local">The tab from which it was opened.</param>
public sealed record StoryPar(int ConfigId, int ElfChainId = 0, ClothType_Local local = ClothType_Local.LeftCloth);
