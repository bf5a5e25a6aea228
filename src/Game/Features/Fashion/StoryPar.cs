namespace Vantry.Game;

/// <summary>What the page of one entry of the catalogue is opened with.</summary>
/// <param name="ConfigId">A suit, a dress of an elf, or an elf.</param>
/// <param name="ElfChainId">Whose dress; 0 for a suit.</param>
/// <param name="local">The tab from which it was opened.</param>
public sealed record StoryPar(int ConfigId, int ElfChainId = 0, ClothType_Local local = ClothType_Local.LeftCloth);
