namespace Vantry.Game;

/// <summary>The door to the stages, and the four keys that open it.</summary>
public sealed class GameLevelUnlockForm : UGuiForm
{
    private UINode m_Keys = null!;
    private FaceButton unlockBtnObj = null!;

    protected override UINode Build()
    {
        var place = new Place(Texts.Get("Stage/Door"), Scenery.Evening, 300) { Close = Close };
        place.Stage.With(Ui.Glow(760).Mid(375, 520), new Standee(Sprites.Get("Entrance/PaintedDoor/base"), 3.4f).Mid(375, 800), new UINode().As(out m_Keys).Over());
        place.Lay(Ui.Column(Ui.Paragraph(Texts.Get("Stage/Door/Desc"), Role.Note, 0.5f)));
        place.Act(Ui.Button(Texts.Get("Stage/Door/Open"), Theme.Go, UnlockOnClick).As(out unlockBtnObj));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        WhileOpen.Subscribe<GetStageKeyEventArgs>(_ => ShowKeys());
        ShowKeys();
        if (unlockBtnObj.IsEnabled)
        {
            GuideManager.Instance.CheckGuide(GuideID.Trigger_StageUnlock);
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Keys.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    // Those that are still missing tell where they are found.
    private void ShowKeys()
    {
        m_Keys.DestroyChildren();
        unlockBtnObj.IsEnabled = Array.TrueForAll(StageRules.Keys, StageChapterMgr.Instance.isGetUnlockItem);
        for (int i = 0; i < StageRules.Keys.Length; i++)
        {
            int id = StageRules.Keys[i];
            bool isIn = StageChapterMgr.Instance.isGetUnlockItem(id);
            var slot = new Slot(Sprites.Find(UIExtension.GetUIEntityAssetName(id)), 2) { IsUnknown = !isIn };
            slot.Clicked += () => GameEntry.UI.OpenItemAccessForm(id);
            m_Keys.Add(slot.Mid(130 + i * 163, i is 0 or 3 ? 830 : 890));
            m_Keys.Add(Ui.Shout(isIn ? GameResourceMgr.GetResourceName(id) : "???", 24, Theme.Ink).Sized(180, 34).Mid(130 + i * 163, i is 0 or 3 ? 914 : 974));
        }
    }

    private void UnlockOnClick() => StageChapterMgr.Instance.Open(() =>
    {
        GameEntry.UI.OpenUIForm(UIFormId.StageChapterSelectForm);
        Close();
    });
}
