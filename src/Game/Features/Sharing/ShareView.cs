namespace Vantry.Game;

/// <param name="m_parent">The form that is shared.</param>
/// <param name="ShareNum">The id of the row with the reward for sharing.</param>
/// <param name="CurrentElfConfig">The elves that are shared. Each of them brings the reward.</param>
/// <param name="OnPaid">Called when the reward has come.</param>
/// <param name="Picture">The part of the form that is kept as a picture; null for all of it.</param>
public readonly record struct ShareParam(
    UINode m_parent,
    int ShareNum,
    IReadOnlyList<int> CurrentElfConfig,
    Action? OnPaid = null,
    UINode? Picture = null
);

/// <summary>The buttons to share a form: they save a picture of it, or send a text about the game to a friend or to everybody.</summary>
public sealed class ShareView : UISubViewLogic
{
    private const float c_BottomMargin = 14;
    private const float c_ButtonSize = 68;
    private readonly UINode m_Reward;
    private ShareParam m_ShareParam;

    public ShareView()
    {
        SizeDelta = Preferred = new Vector2(700, 128);
        Add(Ui.Card().Stretched()).IsPressTarget = true;
        m_Reward = Add(Ui.Row().Sized(276, 80).AtAnchor(0, 0.5f, 16));
        AddWay("BtnShare", "HUD/picture", "UI/Share/Keep", -310, OnBtnShare);
        AddWay("BtnFriendsShare", "MainUI/Function/WorldChat", "UI/Share/All", -196, () => GameEntry.QuickSDKMgr.ShareToWechat(true));
        AddWay("BtnWxShare", "MainUI/Function/Friends", "UI/Share/Friend", -82, () => GameEntry.QuickSDKMgr.ShareToWechat(false));
        Add(new CloseButton().Named("BtnClose").Sized(44).AtAnchor(1, 1, -2, 18)).Clicked += () =>
            GameEntry.UISubView.TryCloseUISubView(SerialId);
    }

    protected override void OnOpen(object? userData)
    {
        m_ShareParam = (ShareParam)userData!;
        AttachToParent(m_ShareParam.m_parent);
        this.AtAnchor(0.5f, 0, 0, c_BottomMargin);
        GameEntry.QuickSDKMgr.Shared += SetReward;
        WhileOpen.OnEnd(() => GameEntry.QuickSDKMgr.Shared -= SetReward);
        // Sharing a new elf always brings the reward.
        m_Reward.ActiveSelf = m_ShareParam.CurrentElfConfig.Count > 0;
        if (GameEntry.ConfigTable.Tables.DTShare.GetOrDefault(m_ShareParam.ShareNum) is { ShareReward: { } reward } row)
        {
            m_Reward.DestroyChildren();
            m_Reward.With(
                Ui.Pill(UIExtension.GetUIEntityAssetName(reward.ID), $"+{reward.Num * Math.Max(1, m_ShareParam.CurrentElfConfig.Count)}"),
                Ui.Paragraph(Texts.Get(row.RewardTxt), Role.Note).Flexible()
            );
            if (m_ShareParam.CurrentElfConfig.Count == 0)
            {
                RegularSignInMgr.Notify_ACTIVITY_POINT_SHARE_INFO(isTaken => m_Reward.ActiveSelf = !isTaken, row.ID, WhileOpen);
            }
        }
    }

    private void AddWay(string name, string picture, string text, float x, Action share)
    {
        var way = new RoundButton(picture, Texts.Get(text), Theme.Calm, c_ButtonSize) { Name = name };
        way.Clicked += share;
        Add(way.AtAnchor(1, 0.5f, x + c_ButtonSize / 2, 12));
    }

    // The buttons are hidden after the player has shared something. The view itself closes after the reward has arrived, because the card
    // of a new elf waits for that.
    private void SetReward()
    {
        int serialId = SerialId;
        Visible = false;
        RegularSignInMgr.Notify_ACTIVITY_POINT_SHARE_REWARD(
            m_ShareParam.ShareNum,
            m_ShareParam.CurrentElfConfig,
            m_ShareParam.OnPaid + (() => GameEntry.UISubView.TryCloseUISubView(serialId))
        );
    }

    private void OnBtnShare()
    {
        // The buttons are hidden in the screenshot.
        Visible = false;
        bool isKept = false;
        GameEntry.ToolsManager.CaptureAndSave(
            m_ShareParam.Picture ?? m_ShareParam.m_parent,
            () =>
            {
                isKept = true;
                TipsForm.ShowMessage(Texts.Get("UI/Share/Kept", new FileInfo(GameEntry.ToolsManager.savePath).Directory?.Name ?? ""));
                SetReward();
            },
            () => ActiveSelf = Available && !isKept
        );
    }
}
