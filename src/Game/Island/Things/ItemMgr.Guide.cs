namespace Vantry.Game;

// Explains new kinds of items in speech bubbles until their guide begins. It waits until the player is doing nothing.
public partial class ItemMgr
{
    private static readonly TimeSpan s_SpeechPause = TimeSpan.FromSeconds(90);

    private readonly Dictionary<GuideID, List<ItemCtrl>> guideItemDic = [];

    // Kinds that wait for their explanation. They are explained one after another, by one item each, because speech bubbles would cover each other.
    private readonly Queue<GuideID> m_WaitingToSpeak = [];
    private ItemCtrl? m_Speaker;
    private DateTime m_SpokenAt;

    private bool IsSpeaking => m_Speaker?.Entity?.AsMergeItem is { IsGuideShown: true };

    /// <summary>Called for a new item, and for one whose land was healed.</summary>
    public void OnCreateItemToChackGuide(ItemCtrl item)
    {
        var guide = item.Info.ItemDef.FirstGetGuide;
        if (item.MetaTile is not { Dead: false } || guide == GuideID.None
            || GuideManager.Instance.JustCheckGuide(guide) == GuideID.None || item.Entity?.AsMergeItem is not { } entity)
        {
            return;
        }
        bool isSaid = IsSpeaking && m_Speaker!.Info.ItemDef.FirstGetGuide == guide;
        if (!isSaid && !m_WaitingToSpeak.Contains(guide))
        {
            // Items that were explained before aren't shown again.
            guideItemDic.Remove(guide);
            m_WaitingToSpeak.Enqueue(guide);
        }
        AddTo(guideItemDic, guide, item);
        if (isSaid)
        {
            entity.CheckGuideShowUI("", item.Info.ItemDef.GuideShowTime);
        }
    }

    private void LetNextSpeak()
    {
        if (GuideManager.Instance is { IsGuideRunning: true } or { IsPlayerAtRest: false } || UIEntityGuideEntity.IsAnyoneSpeaking || IsSpeaking
            || WallClock.UtcNow - m_SpokenAt < s_SpeechPause || GameEntry.GameEntityMoverManager.PreviousObject != null || !m_WaitingToSpeak.TryDequeue(out var guide)
            || guideItemDic.GetValueOrDefault(guide)?.FindAll(static item => item.Entity?.AsMergeItem != null) is not [var first, ..] items)
        {
            return;
        }
        if (!GameEntry.CameraManager.IsWellInView(first.Entity!.Node.Position.ToVector2()))
        {
            // The camera isn't moved for this. The kind is explained when the player comes by.
            m_WaitingToSpeak.Enqueue(guide);
            return;
        }
        (m_Speaker, m_SpokenAt) = (first, WallClock.UtcNow);
        var row = first.Info.ItemDef;
        string text = Texts.Get(row.FirstGetGuideTXT == "" ? "UIGuideTips/Tags/TapCreate" : row.FirstGetGuideTXT);
        items.ForEach(item => item.Entity!.AsMergeItem!.CheckGuideShowUI(item == first ? text : "", row.GuideShowTime));
    }

    private void OnItemGuideDone(GuideEventArgs e)
    {
        if (e.GuideMonment == GuideMonment.GuideStart && guideItemDic.Remove(e.GuideID, out var items))
        {
            items.ForEach(static item => item.Entity?.AsMergeItem?.HideGuide());
        }
    }
}
