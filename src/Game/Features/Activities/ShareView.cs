namespace Vantry.Game;

/// <param name="m_parent">The form of which a picture is kept.</param>
/// <param name="ShareNum">The row of the table that says what showing it around pays.</param>
/// <param name="CurrentElfConfig">The elf that is shown around, or 0.</param>
public readonly record struct ShareParam(UINode m_parent, int ShareNum, int CurrentElfConfig);

/// <summary>Keeps a picture of a form for others to see; there is nobody else here to whom it could be sent.</summary>
public sealed class ShareView : UISubViewLogic
{
    private const float c_Foot = 26;
    private readonly UINode m_Reward;
    private ShareParam m_ShareParam;

    public ShareView()
    {
        SizeDelta = Preferred = new Vector2(700, 112);
        Add(Ui.Card().Over());
        Add(Ui.Button(Texts.Get("UI/Share/Keep"), Theme.Go, OnBtnShare).Named("BtnShare").Sized(300, 72).At(1, 0.5f, -20));
        m_Reward = Add(Ui.Row().Sized(350, 80).At(0, 0.5f, 16));
    }

    protected internal override void OnOpen(object? userData)
    {
        m_ShareParam = (ShareParam)userData!;
        PlaceIn(m_ShareParam.m_parent);
        this.At(0.5f, 0, 0, c_Foot);
        // A new elf hasn't been shown around before.
        m_Reward.ActiveSelf = m_ShareParam.CurrentElfConfig != 0;
        if (GameEntry.ConfigTable.Tables.DTShare.GetOrDefault(m_ShareParam.ShareNum) is { ShareReward: { } reward } row)
        {
            m_Reward.DestroyChildren();
            m_Reward.With(Ui.Pill(UIExtension.GetUIEntityAssetName(reward.ID), $"+{reward.Num}"), Ui.Paragraph(Texts.Get(row.RewardTxt), Role.Note).Growing());
            if (m_ShareParam.CurrentElfConfig == 0)
            {
                RegularSignInMgr.Notify_ACTIVITY_POINT_SHARE_INFO(isTaken => m_Reward.ActiveSelf = !isTaken, row.ID, WhileOpen);
            }
        }
    }

    private void OnBtnShare()
    {
        // The picture shows the form without this.
        Visible = false;
        bool isKept = false;
        GameEntry.ToolsManager.CaptureAndSave(m_ShareParam.m_parent, () =>
        {
            isKept = true;
            TipsForm.ShowMessage(Texts.Get("UI/Share/Kept", GameEntry.ToolsManager.savePath));
            RegularSignInMgr.Notify_ACTIVITY_POINT_SHARE_REWARD(m_ShareParam.ShareNum, m_ShareParam.CurrentElfConfig);
        });
        MainThread.Post(() => ActiveSelf = Available && !isKept);
    }
}
