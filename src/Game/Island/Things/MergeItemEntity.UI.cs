namespace Vantry.Game;

// The widgets over the item.
public partial class MergeItemEntity
{
    private const int c_UIOrder = 9;
    private const string c_CoolingColor = "#62C9BE";

    private readonly EntityWidget<UINumberEntity> m_UINumber_Selected = new();
    private readonly EntityWidget<UIChargeInteractiveEntity> m_UICharge = new();
    private readonly EntityWidget<UITimerEntity> m_UITimer = new();
    private readonly EntityWidget<UIUsePropInteractiveEntity> m_UIUseProp = new();
    private Vector2 m_ChargeInteractiveOffset;
    private Vector2 m_ChargeInteractiveTimeOffset;

    /// <summary>The hand or the speech bubble of a guide.</summary>
    protected EntityWidget<UIEntityGuideEntity> m_UIGuide { get; } = new();

    protected override bool CheckCanShowInteractionWheelUI
    {
        get
        {
            var setting = SettingManager.Instance;
            var unlock = FunctionUnlockMgr.Instance;
            return !ItemDef.CantMagnet && setting.Magnet_BtnShowSetting && unlock.IsUnlocked(GameFunctionType.Magnet)
                || Info.CanPutInBackpack && setting.Backpack_BtnShowSetting && unlock.IsUnlocked(GameFunctionType.Backpack)
                || base.CheckCanShowInteractionWheelUI;
        }
    }

    /// <summary>The taps or harvests that are left in all.</summary>
    private int SelectedNumber => Info.RemainingClickNum != 0 ? Info.RemainingClickNum : Info.RemainingHarvestNum;

    public bool IsPointedAt => m_UIGuide.Entity is { IsPointing: true };

    /// <summary>How far the guide's hand drags the item.</summary>
    public Vector2 HandDragOffset => m_UIGuide.Entity?.DragOffset ?? default;

    /// <summary>The upper end of the item's picture, times a factor.</summary>
    protected Vector2 OffsetAbove(float scale) => GameUtility.GetEntityUIPosOffset(AnimComponent.AnimTarget, scale);

    public override void SetLoaclPos(Vector3 pos)
    {
        base.SetLoaclPos(pos);
        m_UIInteractive.Entity?.UpdatePos(pos);
        m_UINumber_Selected.Entity?.UpdatePos(pos);
        m_UIGuide.Entity?.UpdatePos(pos);
        m_UICharge.Entity?.UpdatePos(pos);
        m_UITimer.Entity?.UpdatePos(pos);
    }

    public override void TryUpdateUILayerFollow(bool isTop)
    {
        base.TryUpdateUILayerFollow(isTop);
        m_UINumber_Selected.Entity?.UpdateLayer(SortingGroup);
    }

    /// <summary>Shows how many taps or harvests the selected item has left.</summary>
    public virtual void JudgeAndShowSelectedUI(bool IsDelayHide)
    {
        if (
            Ctrl == null
            || MapMgr.Instance.isFriendMap
            || ItemDef is { TapMaxCount: 0, HarvestMaxCount: 0 }
            || MapGuides.Instance.IsScreenGuideFingerEnable
            || Info is { RemainingClickNum: 0, RemainingHarvestNum: 0 }
        )
        {
            return;
        }

        HideGuide();
        m_UINumber_Selected.Show(
            "EntityUI/UINumber_Selected",
            id => new UINumberEntityData(
                id,
                Node.LocalPosition,
                GameUtility.GetEntityUIPosOffset(AnimComponent.AnimTarget, 0.95f, 0.7f),
                SortingLayers.ItemAndElf,
                c_UIOrder
            )
            {
                Number = Info.RemainingClickNum >= 1 ? Info.RemainingClickNum : Info.RemainingHarvestNum,
                IsDelayHide = IsDelayHide,
            }
        );
    }

    public override void CheckClickInteractiveShowUI()
    {
        if (Ctrl == null)
        {
            return;
        }

        base.CheckClickInteractiveShowUI();
        CheckClickHarvestInteractiveShowUI();
        CheckChargeInteractiveShowUI(isClick: true, isShutdown: false);
        if (ItemDef.TapDouble && Info.RemainingClickNum != 0 && !MapGuides.Instance.IsScreenGuideFingerEnable)
        {
            var offset = new Vector2(ItemDef.Star >= 1 ? -2.5f : 0, OffsetAbove(1.2f).Y);
            ShowButton("Common/Btn/Use", offset, static data => data.IsShowClickToUseInteractiveUI = true);
        }
    }

    public void CheckClickHarvestInteractiveShowUI()
    {
        if (ItemDef.CanHarvest)
        {
            ShowButton("Common/Btn/Harvest", OffsetAbove(1.2f), static data => data.IsShowClickToHarvestInteractiveUI = true);
        }
    }

    /// <summary>Shows what the item needs to be charged, or when it can be charged again.</summary>
    /// <param name="isClick">Whether the player has tapped the item. Otherwise only a finished charge is shown.</param>
    /// <param name="isShutdown">Whether the item leaves the map, so that nothing is shown any more.</param>
    public void CheckChargeInteractiveShowUI(bool isClick, bool isShutdown)
    {
        if (Ctrl == null || !Info.IsNormalStatus || MapMgr.Instance.isFriendMap || Info.MapId == Map.Stage || !ItemDef.CanCharge)
        {
            return;
        }

        m_UICharge.Hide();
        m_UITimer.Hide();
        if (isShutdown)
        {
            return;
        }

        if (Info.NeedCharge)
        {
            ShowCharge(isClick);
        }
        else
        {
            ShowCooling();
        }
    }

    /// <summary>Updates the display after a change of the charge. If it was open, it stays open.</summary>
    internal void UpdateCharge() => CheckChargeInteractiveShowUI(m_UICharge.Entity != null, isShutdown: false);

    /// <summary>Offers to move equal items here with the magnet.</summary>
    public void CheckUsePropInteractiveShowUI()
    {
        if (ItemDef.CantMagnet || !FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Magnet))
        {
            return;
        }

        EndClickInteractiveShowUI(false);
        m_UIUseProp.Show(
            "EntityUI/UsePropUIInteractive",
            id => new UIUsePropInteractiveEntityData(
                id,
                Node.LocalPosition - new Vector3(0, 0, 10),
                Vector2.Zero,
                SortingLayers.ItemAndElf,
                20
            )
            {
                ClickToUseItemEntity = this,
                ClickToUse = _ =>
                {
                    EndUsePropInteractiveShowUI();
                    CheckClickInteractiveShowUI();
                },
            }
        );
    }

    public void EndUsePropInteractiveShowUI() => m_UIUseProp.Hide();

    public override void EndClickInteractiveShowUI(bool isHide)
    {
        base.EndClickInteractiveShowUI(isHide);
        CheckChargeInteractiveShowUI(isClick: false, isHide);
        EndUsePropInteractiveShowUI();
        m_UINumber_Selected.Hide();
        HideGuide();
    }

    /// <summary>Shows a guide's text over the item. An item without a text only shines.</summary>
    /// <param name="carry">How far the player should drag the item; zero if a tap is enough.</param>
    public void CheckGuideShowUI(string txt, float time, Vector2 carry = default)
    {
        HideGuide();
        m_UIGuide.Show(
            "EntityUI/UIEntityGuide",
            id => new UIEntityGuideData(
                id,
                Node.LocalPosition,
                txt == "" ? Vector2.Zero : OffsetAbove(0.3f),
                txt == "" ? SortingLayers.Tile : SortingLayers.Default,
                c_UIOrder
            )
            {
                showString = txt,
                showTime = time,
                DragOffset = carry,
                // Drawn before its neighbours, because the hand would otherwise seem to point at an item in front of it.
                OnShow = _ => SortingGroup.Order = txt == "" ? 0 : 1,
                OnHide = _ => SortingGroup.Order = 0,
            }
        );
    }

    public virtual void HideGuide() => m_UIGuide.Hide();

    /// <summary>Hides the buttons during a drag. They would cover the item, or seem to wait for it.</summary>
    internal void HideButtonsWhileDragged()
    {
        m_UIInteractive.Entity?.SetTempHide();
        EndInteractionWheelShowUI();
    }

    /// <summary>Shows a button over the item and whatever drifts by. It does the same as a second tap.</summary>
    protected void ShowButton(string term, Vector2 offset, Action<UIInteractiveEntityData> prepare) =>
        m_UIInteractive.Show(
            "EntityUI/UIInteractive",
            id =>
            {
                var data = new UIInteractiveEntityData(id, Node.LocalPosition, offset, SortingLayers.Effect, c_UIOrder)
                {
                    ClickToUseInteractiveUIText = Texts.Get(term),
                    ClickToUseItemEntity = this,
                };
                prepare(data);
                return data;
            }
        );

    private void UpdateSelectedNumber() => m_UINumber_Selected.Entity?.UpdateCount(SelectedNumber);

    private void HideWidgets()
    {
        m_UINumber_Selected.Hide();
        m_UIUseProp.Hide();
        HideGuide();
        m_UICharge.Hide();
        m_UITimer.Hide();
    }

    private static CommonRewardInfo? FirstOf(DRRewardGroup? group) =>
        group?.RewardList is [[var first, ..], ..] ? new CommonRewardInfo(first.ID, first.Num) : null;

    private void ShowCharge(bool isClick)
    {
        var groups = GameEntry.ConfigTable.Tables.DTRewardGroup;
        if (FirstOf(groups.GetOrDefault(ItemDef.ChargingRequire)) is not { } required)
        {
            Log.Error($"ItemConfig ChargingRequire Id Error:{ItemDef.ID}");
            return;
        }

        if (FirstOf(groups.GetOrDefault(ItemDef.ChargingCreate)) is not { } product)
        {
            Log.Error($"ItemConfig ChargingCreate Id Error:{ItemDef.ID}");
            return;
        }

        bool isFull = Info.ChargedValue >= required.Count;
        if (!isFull && !isClick)
        {
            return;
        }

        m_ChargeInteractiveOffset = m_ChargeInteractiveOffset == Vector2.Zero ? OffsetAbove(1) : m_ChargeInteractiveOffset;
        m_UICharge.Show(
            "EntityUI/ChargeUIInteractive",
            id => new UIChargeInteractiveEntityData(id, Node.LocalPosition, m_ChargeInteractiveOffset, SortingLayers.ItemAndElf, c_UIOrder)
            {
                IsFull = isFull,
                NeedChargeItemData = required,
                ChargeRewardItemData = product,
                ClickItemEntity = this,
                ClickToUse = isCharge =>
                {
                    (InteractiveComponent as BoardItemInteractive)?.OnUsed();
                    if (isCharge)
                    {
                        ItemMgr.Instance.ChargeItem(this);
                    }
                    else
                    {
                        ItemMgr.Instance.NotifyServerGET_CHARGE_REWARD(ItemId);
                    }
                },
            }
        );
    }

    private void ShowCooling()
    {
        m_ChargeInteractiveTimeOffset = m_ChargeInteractiveTimeOffset == Vector2.Zero ? OffsetAbove(1.5f) : m_ChargeInteractiveTimeOffset;
        m_UITimer.Show(
            "EntityUI/UITimer",
            id => new UITimerEntityData(id, Node.LocalPosition, m_ChargeInteractiveTimeOffset, SortingLayers.ItemAndElf, c_UIOrder - 1)
            {
                StartTime = Info.ChargeCoolingEndTime - ItemDef.ChargingCD,
                EndTime = Info.ChargeCoolingEndTime,
                BgColor = c_CoolingColor,
                IsCountdown = true,
                OnTimedComplete = () => CheckChargeInteractiveShowUI(isClick: false, isShutdown: false),
            }
        );
    }
}
