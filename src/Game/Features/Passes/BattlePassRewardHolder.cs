namespace Vantry.Game;

/// <summary>The rewards of a level on one side of the road.</summary>
/// <param name="Status">1 isn't reached yet, 2 can be claimed, 3 was claimed.</param>
public sealed record BattlePassRewardData(int Status, List<CommonRewardInfo> rewardInfo)
{
    public const int Ahead = 1;
    public const int Ready = 2;
    public const int Taken = 3;

    /// <param name="taken">The level up to which all rewards were claimed.</param>
    public static BattlePassRewardData ForLevel(int index, int level, int taken, List<CommonRewardInfo> gifts) =>
        new(
            index <= taken ? Taken
                : index > level ? Ahead
                : Ready,
            gifts
        );
}

/// <summary>A level of a pass.</summary>
/// <param name="rewardInfo">The rewards for owners of the pass.</param>
/// <param name="freeRewardInfo">The rewards for everybody.</param>
public sealed record BattlePassRewardModel(int index, bool isPay, BattlePassRewardData rewardInfo, BattlePassRewardData freeRewardInfo)
{
    public bool IsReady => freeRewardInfo.Status == BattlePassRewardData.Ready || isPay && rewardInfo.Status == BattlePassRewardData.Ready;
}

/// <summary>A level on the road: the rewards for everybody are on the left, those of the pass on the right.</summary>
internal sealed class BattlePassRewardHolder : UINode
{
    public const float c_Width = 690;
    public const float c_Height = 138;
    public const float RoadX = 290;
    private const float c_GiftSize = 112;
    private const float c_StarSize = 64;
    private const float c_SideWidth = 244;
    private const int c_MaxGifts = 2;

    private readonly LinearBox FreeContent;
    private readonly LinearBox PayContent;
    private readonly Button ClickArea_Free;
    private readonly Button ClickArea_Pay;
    private readonly LevelStar m_Reached;
    private readonly LevelStar m_Ahead;
    private readonly Action m_Claim;
    private readonly Action m_OpenPay;
    private BattlePassRewardModel? m_CellModel;

    /// <param name="claim">Claims all rewards that are ready.</param>
    /// <param name="openPay">Opens the form that sells the pass.</param>
    public BattlePassRewardHolder(Action claim, Action openPay)
        : base(nameof(BattlePassRewardHolder), c_Width, c_Height)
    {
        m_Claim = claim;
        m_OpenPay = openPay;
        this.With(
            Ui.Row().As(out FreeContent).FromTopLeft(4, 8, c_SideWidth, c_GiftSize + 8),
            Ui.Row().As(out PayContent).FromTopLeft(c_Width - c_SideWidth - 76, 8, c_SideWidth + 64, c_GiftSize + 8),
            new Button().As(out ClickArea_Free).OnClicked(FreeOnClick).FromTopLeft(4, 4, c_SideWidth, c_Height - 8),
            new Button()
                .As(out ClickArea_Pay)
                .OnClicked(PayOnClick)
                .FromTopLeft(c_Width - c_SideWidth - 76, 4, c_SideWidth + 64, c_Height - 8),
            new LevelStar("", c_StarSize).As(out m_Reached).CenteredAt(RoadX, c_Height / 2),
            new LevelStar("", c_StarSize, Theme.InkPale).As(out m_Ahead).CenteredAt(RoadX, c_Height / 2)
        );
        FreeContent.MainAlign = Align.Center;
        PayContent.MainAlign = Align.Center;
    }

    public void UpdateData(BattlePassRewardModel model)
    {
        m_CellModel = model;
        m_Reached.Level = m_Ahead.Level = $"{model.index}";
        m_Ahead.ActiveSelf = model.freeRewardInfo.Status == BattlePassRewardData.Ahead;
        m_Reached.ActiveSelf = !m_Ahead.ActiveSelf;
        Fill(FreeContent, model.freeRewardInfo, isLocked: false);
        Fill(PayContent, model.rewardInfo, !model.isPay);
        // Rewards of later levels only show their details.
        ClickArea_Free.ActiveSelf = model.freeRewardInfo.Status != BattlePassRewardData.Ahead;
        ClickArea_Pay.ActiveSelf = model.rewardInfo.Status != BattlePassRewardData.Ahead;
    }

    private static void Fill(LinearBox content, BattlePassRewardData gifts, bool isLocked)
    {
        var state = gifts.Status switch
        {
            _ when isLocked => RewardState.Locked,
            BattlePassRewardData.Ready => RewardState.Claimable,
            BattlePassRewardData.Taken => RewardState.Claimed,
            _ => RewardState.Open,
        };
        content.DestroyChildren();
        foreach (var gain in gifts.rewardInfo.Take(c_MaxGifts))
        {
            content.Add(UIExtension.Gift(gain, c_GiftSize, state));
        }
    }

    private void FreeOnClick() => Take(m_CellModel!.freeRewardInfo);

    private void PayOnClick()
    {
        if (m_CellModel!.isPay)
        {
            Take(m_CellModel.rewardInfo);
            return;
        }

        GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.PassNotBought);
        m_OpenPay();
    }

    private void Take(BattlePassRewardData gifts)
    {
        if (gifts.Status == BattlePassRewardData.Taken)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.PassTaken);
        }
        else
        {
            m_Claim();
        }
    }
}
