namespace Vantry.Config;

/// <summary>One of an elf's friends.</summary>
/// <param name="Chain">The friend's kind of elf; 0 if the elf has fewer friends.</param>
/// <param name="Reward">What the two give after they have met.</param>
/// <param name="Note">The letter from this friend.</param>
public readonly record struct ElfFriend(int Chain, int Reward, string Name, DRTravelDestination? Travel, string Note);

/// <summary>The friends of an elf.</summary>
public sealed partial class DRElfTie
{
    /// <param name="slot">From 1 to 4.</param>
    public ElfFriend this[int slot] =>
        slot switch
        {
            1 => new ElfFriend(TiedElf1, TiedElf1Reward, TiedElf1Name, TiedElf1TravelID_Ref, TiedElf1Note),
            2 => new ElfFriend(TiedElf2, TiedElf2Reward, TiedElf2Name, TiedElf2TravelID_Ref, TiedElf2Note),
            3 => new ElfFriend(TiedElf3, TiedElf3Reward, TiedElf3Name, TiedElf3TravelID_Ref, TiedElf3Note),
            4 => new ElfFriend(TiedElf4, TiedElf4Reward, TiedElf4Name, TiedElf4TravelID_Ref, TiedElf4Note),
            _ => new ElfFriend(0, 0, "", null, ""),
        };
}
