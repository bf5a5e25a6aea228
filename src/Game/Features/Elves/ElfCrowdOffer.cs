namespace Vantry.Game;

/// <summary>When many equal elves crowd the island, their entrance says how many of them can merge at once.</summary>
public sealed class ElfCrowdOffer : HudPart
{
    protected internal override void OnOpen() => WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => Refresh());

    private void Refresh()
    {
        if (Hud.EntranceBtnSerialIdDic.TryGetValue(GameFunctionType.ElfList, out int id) && GameEntry.UISubView.GetUISubView(id) is CommonEntryButton entrance)
        {
            int count = MapMgr.Instance.IsInGardenMap && !entrance.IsGray ? ElfListManager.GetCrowdMergeCount() : 0;
            entrance.Offer = count > 0 ? Texts.Get("UI/ElfList/Btn/Merge", count) : "";
        }
    }
}
