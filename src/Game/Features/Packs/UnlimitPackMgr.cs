using Activity;

namespace Vantry.Game;

/// <summary>Packs that go on with the next one when one is taken.</summary>
public sealed class UnlimitPackMgr : SingLeton<UnlimitPackMgr>
{
    public Dictionary<int, ACTIVITY_UNLIMIT> unlimitInfoDic { get; } = [];

    /// <summary>It hasn't ended, and its last reward isn't taken.</summary>
    public bool PackIsOpen(int packId) => false;

    public int GetEarliestPack() => 0;
}
