namespace Vantry.Game;

/// <summary>The money tree with its coins. Once it is a third full, a bubble offers them.</summary>
public sealed class YaoQianShuBuildItemEntity : ReadyBuildItemEntity
{
    private const float c_ShakeSeconds = 0.6f;
    private const float c_Sway = 0.07f;
    private const float c_Swings = 4;

    // The animation for each third that is full.
    private static readonly string[] s_States = ["Idle", "Gather", "Full", "Full"];

    private SpriteNode? m_Coins;
    private int m_CoinsShown;

    public YaoQianShuBuildItemCtrl YaoQianShuBuild => (YaoQianShuBuildItemCtrl)Ctrl;

    /// <summary>Shows how full the tree is.</summary>
    public void RefreshStatus()
    {
        if (Info.IsBuildingToBeRepaired)
        {
            return;
        }

        RefreshProductBubbleUI();
        int thirds = YaoQianShuBuild.YaoQianShuInfo.Thirds;
        AnimComponent.PlaySkeletonAnimation(s_States[thirds], loop: true, 0, isRepeatPlaySameAnim: false);
        if (thirds != m_CoinsShown)
        {
            HangCoins(thirds);
        }
    }

    /// <summary>Shakes the tree.</summary>
    public void Shake()
    {
        AnimComponent.ReformedAnim(0);
        var target = AnimComponent.AnimTarget;
        target
            .Scope.Tween(
                0,
                1,
                c_ShakeSeconds,
                part =>
                    target.LocalRotation =
                        AnimComponent.DefaultRotation
                        * Quaternion.CreateFromAxisAngle(Vector3.UnitZ, c_Sway * (1 - part) * MathF.Sin(part * c_Swings * MathF.Tau))
            )
            .SetTarget(target);
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        RefreshStatus();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        HangCoins(0);
        base.OnHide(isShutdown, userData);
    }

    private void HangCoins(int thirds)
    {
        m_CoinsShown = thirds;
        m_Coins?.Destroy();
        m_Coins =
            thirds == 0
                ? null
                : AnimComponent.AnimTarget.Add(new SpriteNode(Sprites.Get($"House/{Info.ItemDef.ID}/coins{thirds}")) { Order = 2 });
    }

    protected override int[] GetReadyProducts() => YaoQianShuBuild.YaoQianShuInfo.Thirds == 0 ? [] : [(int)CurrencyType.CopperCoin];

    // Friends can't collect the coins.
    protected override void OnBubbleClick()
    {
        if (MapMgr.Instance.isFriendMap)
        {
            return;
        }

        var center = ProductBubble?.Center ?? Node.Position;
        GameEntry.Sound.PlayUISound(SoundId.CoinTree);
        YaoQianShuBuild.ReceiveAward(coins =>
        {
            if (Available)
            {
                CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(Camera.Main.WorldToUI(center.ToVector2()), coins);
            }
        });
    }
}
