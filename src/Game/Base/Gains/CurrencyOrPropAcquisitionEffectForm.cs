namespace Vantry.Game;

/// <summary>Lets gains fly to the place where they are counted: a currency, the player's head, the warehouse or the bag.</summary>
public sealed class CurrencyOrPropAcquisitionEffectForm : UGuiForm
{
    private const int c_MaxIcons = 10;
    private const float c_BurstSeconds = 0.4f;

    // The size of the area in which the icons of one gain burst apart.
    private const float c_BurstSize = 80;

    // In design pixels per second.
    private const float c_FlightSpeed = 1067;

    // The distance between the starting points of different gains.
    private const float c_MaxStartDistance = 120;

    private UINode m_Content = null!;
    private UINode m_AvatarAnchor = null!;
    private UINode[] m_CurrencyOrPropColumnAnchors = null!;
    private Text m_TxtWarehouseCapacity = null!;
    private EdgePanel m_Warehouse = null!;
    private EdgePanel m_Backpack = null!;
    private int m_CurrWarehouseCapacity;
    private Owned? m_WarehouseCapacityChangeTweener;

    /// <summary>How much the warehouse holds, and can hold; null without one. The feature for the home sets this.</summary>
    public static Func<(int Held, int Limit)?> Warehouse { private get; set; } = static () => null;

    /// <summary>The form, which is always open after the login.</summary>
    public static CurrencyOrPropAcquisitionEffectForm? Instance { get; private set; }

    /// <param name="start">Where the gains start, from the middle of the screen.</param>
    public void PlayIncomeAnim(Vector2 start, CommonRewardInfo? gain) => PlayIncomeAnim(start, gain == null ? null : [gain]);

    /// <param name="places">Where gains of some kinds start. All others start side by side, so that they don't cover each other.</param>
    public void PlayIncomeAnim(Vector2 start, IReadOnlyCollection<CommonRewardInfo>? gains, Dictionary<int, Vector2>? places = null)
    {
        if (gains is not { Count: > 0 })
        {
            return;
        }

        var tables = GameEntry.ConfigTable.Tables;
        var columns = Columns();
        List<CommonRewardInfo> forWarehouse = [];
        List<CommonRewardInfo> forBackpack = [];
        CommonRewardInfo? forAvatar = null;
        int[] kinds = [.. gains.Select(static gain => gain.configId).Distinct()];
        Vector2 StartOf(CommonRewardInfo gain)
        {
            if (places != null && places.TryGetValue(gain.configId, out var place))
            {
                return place;
            }

            float distance = MathF.Min(c_MaxStartDistance, Screen.DesignSize.X / kinds.Length);
            float fromMiddle = Array.IndexOf(kinds, gain.configId) - (kinds.Length - 1) / 2f;
            return start + new Vector2(fromMiddle * distance, 0);
        }

        foreach (var gain in gains)
        {
            switch (tables.GetConfigIdType(gain.configId))
            {
                case ConfigIdType.CurrencyId when gain.configId == (int)CurrencyType.Exp:
                    forAvatar = gain;
                    break;
                case ConfigIdType.CurrencyId when tables.DTItemCurrencyDef.GetOrDefault(gain.configId) is { UnshowFly: false } row:
                    (columns.Find(column => column.Column.CurrencyType == row.CurrencyType)?.Gains ?? forBackpack).Add(gain);
                    break;
                case ConfigIdType.HomeItemId when tables.DTHomeItemDef.GetOrDefault(gain.configId) is { } row:
                    (row.TakeUpSpace ? forWarehouse : forBackpack).Add(gain);
                    break;
            }
        }

        FlyToWarehouse(StartOf, forWarehouse);
        if (forBackpack.Count > 0)
        {
            PlayShowBackpackAnim();
            PlayIncomeAnim(forBackpack, StartOf, () => GetPositionOf(m_Backpack.Anchor), PlayHideBackpackAnim);
        }

        if (forAvatar != null)
        {
            PlayIncomeAnim([forAvatar], StartOf, () => GetPositionOf(m_AvatarAnchor), static () => { });
        }

        foreach (var column in columns.Where(static column => column.Gains.Count > 0))
        {
            FlyToCurrency(StartOf, column);
        }
    }

    /// <param name="currCapacity">The number from which the display counts up.</param>
    public void PlayShowWarehouseAnim(int currCapacity, int maxCapacity)
    {
        if (m_Warehouse.Slide(true))
        {
            m_CurrWarehouseCapacity = currCapacity;
            m_TxtWarehouseCapacity.Value = $"{currCapacity}/{maxCapacity}";
        }
    }

    public void PlayHideWarehouseAnim() => m_Warehouse.Slide(false);

    public void PlayShowBackpackAnim() => m_Backpack.Slide(true);

    public void PlayHideBackpackAnim() => m_Backpack.Slide(false);

    public void PlayCapacityChangeAnim(int addCapacity, int maxCapacity)
    {
        m_WarehouseCapacityChangeTweener?.End();
        int before = m_CurrWarehouseCapacity;
        m_CurrWarehouseCapacity += addCapacity;
        m_WarehouseCapacityChangeTweener = WhileOpen.Tween(
            0,
            addCapacity,
            0.15f,
            added => m_TxtWarehouseCapacity.Value = $"{before + (int)added}/{maxCapacity}"
        );
    }

    protected override UINode Build()
    {
        m_Content = new UINode("Content").StretchedOverWindow();
        m_AvatarAnchor = m_Content.Add(new UINode("AvatarAnchor").AtAnchor(0, 1, 64, -64));
        // The places of the currencies in a map's main form, which may be hidden.
        m_CurrencyOrPropColumnAnchors =
        [
            .. Enumerable.Range(0, 3).Select(i => m_Content.Add(new UINode("ColumnAnchor").AtAnchor(0.5f, 0.5f))),
        ];
        m_Warehouse = m_Content.Add(new EdgePanel("MainUI/Function/Warehouse", 90));
        m_Warehouse.Add(Ui.Text("", Role.Label, 0.5f).As(out m_TxtWarehouseCapacity).Stretched(10, -8, 10, 86));
        m_Backpack = m_Content.Add(new EdgePanel("MainUI/Function/Backpack", -90));
        return m_Content;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Instance = this;
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        Instance = null;
        m_Warehouse.Reset();
        m_Backpack.Reset();
        base.OnClose(isShutdown, userData);
    }

    // If several forms show a currency, gains fly to the topmost one.
    private List<Target> Columns()
    {
        List<Target> targets = [];
        foreach (var group in (ReadOnlySpan<UIGroupId>)[UIGroupId.Dialog, UIGroupId.Default, UIGroupId.Main])
        {
            foreach (var form in GameEntry.UI.GetUIGroup(group).Forms.OfType<UGuiForm>())
            {
                for (int i = 0; i < form.m_CommonCurrencyOrPropsColumns.Count; i++)
                {
                    var column = form.m_CommonCurrencyOrPropsColumns[i];
                    if (!targets.Exists(target => target.Column.CurrencyType == column.CurrencyType))
                    {
                        targets.Add(new Target(column, group == UIGroupId.Main ? AnchorOf(column, i) : column, []));
                    }
                }
            }
        }

        return targets;
    }

    // The place that the currency has while the main form is visible.
    private UINode AnchorOf(CommonCurrencyOrPropsColumn column, int index)
    {
        if (m_CurrencyOrPropColumnAnchors.ElementAtOrDefault(index) is not { } anchor)
        {
            return column;
        }

        anchor.AnchorMin = column.AnchorMin;
        anchor.AnchorMax = column.AnchorMax;
        anchor.AnchoredPosition = column.AnchoredPosition;
        return anchor;
    }

    // If the form with the currency closes meanwhile, the gains fly to another form that shows it, or to where it was.
    private void FlyToCurrency(Func<CommonRewardInfo, Vector2> startOf, Target target)
    {
        var type = target.Column.CurrencyType;
        var lastPosition = Vector2.Zero;
        PlayIncomeAnim(
            target.Gains,
            startOf,
            () =>
            {
                if (target.Column.CurrencyType != type)
                {
                    target = Columns().Find(next => next.Column.CurrencyType == type) ?? target;
                }

                return lastPosition = target.Column.CurrencyType == type ? GetPositionOf(target.Place) : lastPosition;
            },
            () => target.Column.PlayCurrencyUpdateEffect()
        );
    }

    private Vector2 GetPositionOf(UINode target) => m_Content.ToLocal(target.Position.ToVector2());

    private void FlyToWarehouse(Func<CommonRewardInfo, Vector2> startOf, List<CommonRewardInfo> gains)
    {
        if (gains.Count > 0 && Warehouse() is (var held, var limit))
        {
            int total = gains.Sum(static gain => gain.Count);
            PlayShowWarehouseAnim(held - total, limit);
            PlayIncomeAnim(
                gains,
                startOf,
                () => GetPositionOf(m_Warehouse.Anchor),
                () =>
                {
                    PlayCapacityChangeAnim(total, limit);
                    PlayHideWarehouseAnim();
                }
            );
        }
    }

    /// <param name="end">Where they fly to. Asked in each frame, because that may be moving.</param>
    /// <param name="onArrival">Called when the first icon arrives.</param>
    private void PlayIncomeAnim(
        IReadOnlyCollection<CommonRewardInfo> gains,
        Func<CommonRewardInfo, Vector2> startOf,
        Func<Vector2> end,
        Action onArrival
    )
    {
        int total = gains.Sum(static gain => gain.Count);
        float divisor = MathF.Max(total / 20f, 1);
        Action? firstArrival = onArrival;
        foreach (var gain in gains)
        {
            int icons = Math.Clamp((int)(gain.Count / divisor), 1, c_MaxIcons);
            var start = startOf(gain);
            for (int i = 0; i < icons; i++)
            {
                WhileOpen.OpenUISubView(
                    UISubViewId.CommonEntityUIItem,
                    new CommonEntityUIItemParams
                    {
                        ConfigId = gain.configId,
                        Parent = m_Content,
                        ItemTransfDeltaSize = new Vector2(100),
                        IsNotShowBg = true,
                        AnchoredPosition = start,
                        OnOpen = icon =>
                            Fly(
                                icon,
                                start,
                                end,
                                total > 1,
                                () =>
                                {
                                    firstArrival?.Invoke();
                                    firstArrival = null;
                                }
                            ),
                    }
                );
            }
        }
    }

    private static void Fly(CommonEntityUIItem icon, Vector2 start, Func<Vector2> end, bool hasBurst, Action onArrival)
    {
        var burst = !hasBurst
            ? start
            : start + new Vector2(Random.Shared.NextSingle() - 0.5f, Random.Shared.NextSingle() - 0.5f) * c_BurstSize;
        var flight = icon.WhileOpen.Sequence();
        if (hasBurst)
        {
            icon.LocalScale = Vector3.Zero;
            flight.Append(
                icon.WhileOpen.Tween(
                        0,
                        1,
                        c_BurstSeconds,
                        time =>
                        {
                            icon.AnchoredPosition = Vector2.Lerp(start, burst, time);
                            icon.LocalScale = new Vector3(time, time, 1);
                        }
                    )
                    .SetEase(Eases.OutQuart)
            );
        }

        flight.Append(
            icon.WhileOpen.Tween(
                    0,
                    1,
                    Vector2.Distance(start, end()) / c_FlightSpeed,
                    time => icon.AnchoredPosition = Vector2.Lerp(burst, end(), time)
                )
                .SetEase(Eases.InQuad)
        );
        flight.OnComplete(() =>
        {
            GameEntry.UISubView.TryCloseUISubView(icon.SerialId);
            onArrival();
        });
    }

    private sealed record Target(CommonCurrencyOrPropsColumn Column, UINode Place, List<CommonRewardInfo> Gains);

    /// <summary>A panel that comes out of the left edge while something flies to it.</summary>
    private sealed class EdgePanel : Surface
    {
        private const float m_FarLeft = -25;
        private const float m_FarRight = 220;
        private const float c_SlideSeconds = 0.7f;
        private Owned? m_Motion;

        public EdgePanel(string picture, float y)
            : base("EdgePanel", Surfaces.Card)
        {
            this.Sized(150, 130).AtAnchor(0, 0.5f, m_FarLeft, y);
            Pivot = new Vector2(1, 0.5f);
            Anchor = Add(Ui.Picture(picture, 96).AtAnchor(0.5f, 0.5f));
            // Hidden, because in a wide window it would be visible beside the interface.
            ActiveSelf = false;
        }

        public UINode Anchor { get; }

        /// <summary>Returns false if the panel is already there.</summary>
        public bool Slide(bool isOut)
        {
            float from = AnchoredPosition.X;
            float to = isOut ? m_FarRight : m_FarLeft;
            if (isOut ? from >= to : from <= to)
            {
                return false;
            }

            m_Motion?.End();
            ActiveSelf = true;
            float time = MathF.Abs(to - from) * c_SlideSeconds / (m_FarRight - m_FarLeft);
            m_Motion = Scope
                .Tween(from, to, time, x => AnchoredPosition = AnchoredPosition with { X = x })
                .SetEase(isOut ? Eases.OutSine : Eases.InSine)
                .SetDelay(!isOut && time >= c_SlideSeconds ? 0.15f : 0)
                .OnComplete(() => ActiveSelf = isOut);
            return true;
        }

        public void Reset()
        {
            m_Motion?.End();
            AnchoredPosition = AnchoredPosition with { X = m_FarLeft };
            ActiveSelf = false;
        }
    }
}
