namespace Vantry.Game;

/// <summary>What one side of the road has at a level.</summary>
/// <param name="Status">1 is still ahead, 2 waits, 3 was taken.</param>
public sealed record BattlePassRewardData(int Status, List<CommonRewardInfo> rewardInfo)
{
    public const int Ahead = 1, Ready = 2, Taken = 3;

    /// <param name="taken">Up to which level all was taken.</param>
    public static BattlePassRewardData At(int index, int level, int taken, List<CommonRewardInfo> gifts) =>
        new(index <= taken ? Taken : index > level ? Ahead : Ready, gifts);
}

/// <summary>A level on the road of a pass.</summary>
/// <param name="rewardInfo">With the pass.</param>
/// <param name="freeRewardInfo">For everybody.</param>
public sealed record BattlePassRewardModel(int index, bool isPay, BattlePassRewardData rewardInfo, BattlePassRewardData freeRewardInfo)
{
    public bool IsReady => freeRewardInfo.Status == BattlePassRewardData.Ready || isPay && rewardInfo.Status == BattlePassRewardData.Ready;
}

/// <summary>A stop on the road: its gifts for everybody on the left, and those of the pass on the right.</summary>
internal sealed class BattlePassRewardHolder : UINode
{
    public const float c_Width = 690, c_Height = 138, RoadX = 290;
    private const float c_Gift = 112, c_Star = 64, c_Side = 244;
    private const int c_NotBought = 260001, c_Had = 260002, c_Most = 2;

    private readonly LinearBox FreeContent, PayContent;
    private readonly Button ClickArea_Free, ClickArea_Pay;
    private readonly LevelStar m_Reached, m_Ahead;
    private readonly Action m_Claim, m_OpenPay;
    private BattlePassRewardModel? m_CellModel;

    /// <param name="claim">Takes all that waits.</param>
    /// <param name="openPay">Leads to where the pass is sold.</param>
    public BattlePassRewardHolder(Action claim, Action openPay) : base(nameof(BattlePassRewardHolder), c_Width, c_Height)
    {
        (m_Claim, m_OpenPay) = (claim, openPay);
        this.With(Ui.Row().As(out FreeContent).Put(4, 8, c_Side, c_Gift + 8), Ui.Row().As(out PayContent).Put(c_Width - c_Side - 76, 8, c_Side + 64, c_Gift + 8),
            new Button().As(out ClickArea_Free).OnClicked(FreeOnClick).Put(4, 4, c_Side, c_Height - 8),
            new Button().As(out ClickArea_Pay).OnClicked(PayOnClick).Put(c_Width - c_Side - 76, 4, c_Side + 64, c_Height - 8),
            new LevelStar("", c_Star).As(out m_Reached).Mid(RoadX, c_Height / 2), new LevelStar("", c_Star, Theme.InkPale).As(out m_Ahead).Mid(RoadX, c_Height / 2));
        (FreeContent.Main, PayContent.Main) = (Align.Center, Align.Center);
    }

    public void UpdateData(BattlePassRewardModel model)
    {
        m_CellModel = model;
        m_Reached.Level = m_Ahead.Level = $"{model.index}";
        m_Ahead.ActiveSelf = model.freeRewardInfo.Status == BattlePassRewardData.Ahead;
        m_Reached.ActiveSelf = !m_Ahead.ActiveSelf;
        Fill(FreeContent, model.freeRewardInfo, false);
        Fill(PayContent, model.rewardInfo, !model.isPay);
        // What is still ahead only tells what it is.
        ClickArea_Free.ActiveSelf = model.freeRewardInfo.Status != BattlePassRewardData.Ahead;
        ClickArea_Pay.ActiveSelf = model.rewardInfo.Status != BattlePassRewardData.Ahead;
    }

    private static void Fill(LinearBox content, BattlePassRewardData gifts, bool isLocked)
    {
        content.DestroyChildren();
        foreach (var gain in gifts.rewardInfo.Take(c_Most))
        {
            content.Add(UIExtension.Gift(gain, c_Gift, isLocked ? Progress.Locked : gifts.Status switch
            {
                BattlePassRewardData.Ready => Progress.Ready, BattlePassRewardData.Taken => Progress.Claimed, _ => Progress.Open
            }));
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
        GameEntry.SystemPrompt.ShowSystemPrompt(c_NotBought);
        m_OpenPay();
    }

    private void Take(BattlePassRewardData gifts)
    {
        if (gifts.Status == BattlePassRewardData.Taken)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(c_Had);
        }
        else
        {
            m_Claim();
        }
    }
}
