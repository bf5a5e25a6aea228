namespace Vantry.Game;

public sealed record CommonCurrencyOrPropsColumnParam(
    CurrencyType CurrencyType,
    UINode Parent,
    Vector2 AnchorMin,
    Vector2 AnchorMax,
    Vector2 Pos,
    Action<CommonCurrencyOrPropsColumn>? OnOpen = null
);

/// <summary>The player's amount of a currency, and how much of the capacity is used. A tap leads to where the player can get more.</summary>
public sealed class CommonCurrencyOrPropsColumn : UISubViewLogic
{
    private const float c_EffectTime = 0.7f;

    private readonly Text m_TxtCurrency;
    private readonly Surface m_ImgAddIcon;
    private readonly PurseFill m_ImgLimitProgress;
    private readonly UINode m_UIEntityAnchoring;
    private readonly UINode m_EffectParent;
    private DRItemCurrencyDef? m_CurrencyDef;
    private int m_CurrencyUIEntityId;
    private int m_UIEffectId;

    public CommonCurrencyOrPropsColumn()
    {
        SizeDelta = Preferred = new Vector2(144, 38);
        var button = Add(new Button("BtnCurrency").OnClicked(OnBtnCurrency).Stretched());
        button.Add(new Surface("Purse", Surfaces.Purse, 3).Stretched());
        m_ImgLimitProgress = button.Add(new PurseFill().Stretched(34, 3, 3, 3));
        m_UIEntityAnchoring = button.Add(new UINode("UIEntityAnchoring").Sized(46, 46).AtAnchor(0, 0.5f, -9));
        m_TxtCurrency = button.Add(Ui.Text("", Role.Label, 0.5f).Stretched(36, 0, 16));
        m_ImgAddIcon = button.Add(new Surface("Plus", Surfaces.Plus, 4).Named("ImgAddIcon").Sized(30, 30).AtAnchor(1, 0.5f, -2));
        m_EffectParent = button.Add(new UINode("EffectParent").AtAnchor(0, 0.5f, 14));
    }

    public CurrencyType CurrencyType { get; private set; }

    /// <summary>The amount that is shown.</summary>
    public int m_CurrCurrencyNum { get; private set; }

    protected internal override void OnOpen(object? userData)
    {
        var param = (CommonCurrencyOrPropsColumnParam)userData!;
        CurrencyType = param.CurrencyType;
        Name = CurrencyType.ToString();
        AttachToParent(param.Parent);
        AnchorMin = param.AnchorMin;
        AnchorMax = param.AnchorMax;
        AnchoredPosition = param.Pos;
        WhileOpen.Subscribe<CurrencyUpdateEventArgs>(e => RefreshIf(e.CurrencyType));
        WhileOpen.Subscribe<CurrencyLimitUpdateEventArgs>(e => RefreshIf(e.CurrencyType));
        RefreshColumn();
        param.OnOpen?.Invoke(this);
    }

    protected internal override void OnClose(bool isShutdown, object? userData)
    {
        CurrencyType = CurrencyType.None;
        m_CurrencyDef = null;
        m_CurrCurrencyNum = 0;
        GameEntry.UIEntity.TryCloseUIEntity(m_CurrencyUIEntityId);
        CloseEffect();
    }

    public void SetCurrencyType(CurrencyType type)
    {
        if (type != CurrencyType)
        {
            CurrencyType = type;
            Name = type.ToString();
            RefreshColumn();
        }
    }

    public void RefreshColumn()
    {
        if (GameEntry.ConfigTable.Tables.DTItemCurrencyDef.GetOrDefault((int)CurrencyType) is not { } row)
        {
            Log.Error($"货币配置表不存在id为 {(int)CurrencyType} 的配置信息");
            return;
        }

        if (row == m_CurrencyDef)
        {
            return;
        }

        m_CurrencyDef = row;
        GameEntry.UIEntity.TryCloseUIEntity(m_CurrencyUIEntityId);
        m_CurrencyUIEntityId = GameEntry.UIEntity.OpenUIEntity(row.ID, m_UIEntityAnchoring);
        m_ImgLimitProgress.ActiveSelf = SKColor.TryParse(row.ColumnColor, out var color);
        m_ImgLimitProgress.Color = color;
        m_ImgLimitProgress.FillAmount = 1;
        m_ImgAddIcon.ActiveSelf = row.JumpID_Ref != null;
        m_TxtCurrency.Stretched(36, 0, m_ImgAddIcon.ActiveSelf ? 28 : 16);
        RefreshCurrencyText();
    }

    public void RefreshCurrencyText()
    {
        int amount = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType);
        m_CurrCurrencyNum = amount;
        int max = UserDataManager.Instance.GetMaxCurrencyOrProps((int)CurrencyType);
        if (CurrencyType == CurrencyType.TravelTicket)
        {
            m_TxtCurrency.Value = $"{GameUtility.ConversionUnitOfQuantity(amount, 4)}/{max}";
            return;
        }

        string plain = amount.ToString(CultureInfo.InvariantCulture);
        m_TxtCurrency.Value =
            plain.Length <= 5 && CurrencyType != CurrencyType.SpeedUpTime
                ? plain
                : GameResourceMgr.GetResourceNumText((int)CurrencyType, amount);
        if (max > 0)
        {
            // Even without any money a small part is filled.
            m_ImgLimitProgress.FillAmount = MathF.Min(amount * 0.86f / max + 0.14f, 1);
        }
    }

    /// <summary>Plays the effect for a gain that has arrived.</summary>
    public void PlayCurrencyUpdateEffect()
    {
        if (CurrencyType is not (CurrencyType.Gold or CurrencyType.Wood or CurrencyType.Diamond or CurrencyType.CopperCoin))
        {
            return;
        }

        CloseEffect();
        if (Active)
        {
            m_UIEffectId = GameEntry.UIEntity.OpenUIEffect(
                $"Effect/Common/HarvestEff{CurrencyType}",
                new UIEffectItemParam { parent = m_EffectParent, TimeDestroy = c_EffectTime }
            );
            Motions.EndAll(m_UIEntityAnchoring);
            m_UIEntityAnchoring.LocalScale = Vector3.One;
            m_UIEntityAnchoring.ScaleTo(1.25f, 0.1f).SetLoops(2, LoopType.Yoyo);
        }

        GameEntry.Sound.PlayUISound(CurrencyType == CurrencyType.Wood ? SoundId.Wood : SoundId.Coin);
    }

    private void OnBtnCurrency()
    {
        if (m_CurrencyDef is not { } row)
        {
            return;
        }

        // If this way is locked, the form shows others.
        if (!ChannelListManager.IsOpen(row.JumpID))
        {
            GameEntry.UI.OpenItemAccessForm(row.ID);
        }
        else if (CurrencyType != CurrencyType.Diamond || GeneralInformationManager.GetIOSOpenPay)
        {
            ChannelListManager.Instance.JumpUIForm(row.JumpID, row.ID, 0);
        }
    }

    private void RefreshIf(CurrencyType type)
    {
        if (type == CurrencyType)
        {
            RefreshCurrencyText();
        }
    }

    private void CloseEffect()
    {
        GameEntry.UIEntity.TryCloseUIEntity(m_UIEffectId);
        m_UIEffectId = 0;
    }
}

/// <summary>The bar behind an amount.</summary>
public sealed class PurseFill() : UINode("ImgLimitProgress")
{
    private const int c_Steps = 60;

    public SKColor Color { get; set; }
    public float FillAmount { get; set; }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        PaintCache.Draw(
            canvas,
            rect,
            new PaintCache.Key("PurseFill", rect.Width, rect.Height, Color, (int)(FillAmount * c_Steps)),
            0,
            Paint,
            alpha
        );
    }

    private static void Paint(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        // The left end of the bar is covered by the picture.
        using var purse = new SKRoundRect(rect with { Left = rect.Left - rect.Height }, rect.Height / 2);
        canvas.ClipRoundRect(purse, antialias: true);
        canvas.DrawRect(rect.Left, rect.Top, rect.Width * key.Variant / c_Steps, rect.Height, Pen.Fill(key.Color.Fade(0.5f)));
    }
}
