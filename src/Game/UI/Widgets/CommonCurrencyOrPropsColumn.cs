/*
 * Shows the amount of one currency in a purse, with a bar along the bottom for how full its store
 * is. OnOpen sets the currency, place and icon, subscribes to amount and limit events and writes
 * the first text; later events count only if they name this currency. RefreshCurrencyText also
 * sets m_Fill, from which OnDraw picks the baked picture.
 */
namespace Vantry.Game;

public sealed record CommonCurrencyOrPropsColumnParam(
    CurrencyType CurrencyType, UINode Parent, Vector2 AnchorMin, Vector2 AnchorMax, Vector2 Pos, Action<CommonCurrencyOrPropsColumn>? OnOpen = null);

/// <summary>How much the player has of a currency, with how much fits.</summary>
public sealed class CommonCurrencyOrPropsColumn : UISubViewLogic
{
    private readonly Image m_Icon;
    private readonly Text m_TxtCurrency;
    /// <summary>
    /// How far the bar reaches, at most 1. With a limit of 100, an amount of 50 gives 0.43 + 0.14 =
    /// 0.57 and 100 gives 1; without a limit it is 0 and no bar is drawn.
    /// </summary>
    private float m_Fill;

    public CommonCurrencyOrPropsColumn()
    {
        SizeDelta = Preferred = new Vector2(144, 38);
        m_Icon = Add(new Image { PreserveAspect = true }.Sized(46).At(0, 0.5f, -9));
        m_TxtCurrency = Add(Ui.Text("", Role.Label, 0.5f).Over(36, 0, 8));
    }

    public CurrencyType CurrencyType { get; private set; }

    protected internal override void OnOpen(object? userData)
    {
        var param = (CommonCurrencyOrPropsColumnParam)userData!;
        CurrencyType = param.CurrencyType;
        Name = CurrencyType.ToString();
        PlaceIn(param.Parent);
        (AnchorMin, AnchorMax, AnchoredPosition) = (param.AnchorMin, param.AnchorMax, param.Pos);
        m_Icon.Sprite = Sprites.Get(UIExtension.GetUIEntityAssetName((int)CurrencyType));
        WhileOpen.Subscribe<CurrencyUpdateEventArgs>(e => RefreshIf(e.CurrencyType));
        WhileOpen.Subscribe<CurrencyLimitUpdateEventArgs>(e => RefreshIf(e.CurrencyType));
        RefreshCurrencyText();
        // Comes last, so the callback gets a column whose currency, place and text are set.
        param.OnOpen?.Invoke(this);
    }

    /// <summary>A flying gain has arrived.</summary>
    public void PlayCurrencyUpdateEffect()
    {
        if (CurrencyType is not (CurrencyType.Gold or CurrencyType.Wood or CurrencyType.Diamond or CurrencyType.CopperCoin))
        {
            return;
        }
        // Only the effect and the bounce depend on Active; the sound below plays either way.
        if (Active)
        {
            WhileOpen.OpenUIEffect($"Effect/Common/HarvestEff{CurrencyType}", new UIEffectItemParam { parent = m_Icon });
            // The two yoyo loops go up to 1.25 and back to the starting scale. A gain that lands
            // in the middle of a bounce would otherwise start from an enlarged icon.
            m_Icon.LocalScale = Vector3.One;
            m_Icon.ScaleTo(1.25f, 0.1f).SetLoops(2, LoopType.Yoyo);
        }
        GameEntry.Sound.PlayUISound(CurrencyType == CurrencyType.Wood ? 20016 : 20017);
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        // The fill enters the key in whole fortieths, so close amounts share one baked picture:
        // 0.57 * 40 = 22.8 becomes 22. The painter is static and must get all that changes its
        // picture through the key.
        Baked.Draw(canvas, rect, new Baked.Key("Purse", rect.Width, rect.Height, default, (int)(m_Fill * 40)), 3, static (painter, area, key) =>
        {
            Surfaces.Purse(painter, area, key);
            if (key.Variant > 0)
            {
                painter.Save();
                // The bar is drawn over the full width, so this rounded shape, 3 inside the edge,
                // keeps it off the border and the corners.
                using var inside = Pen.Box(area.Left + 3, area.Top + 3, area.Width - 6, area.Height - 6, area.Height / 2 - 3);
                painter.ClipPath(inside, SKClipOperation.Intersect, true);
                painter.DrawRect(area.Left, area.Bottom - 8, area.Width * key.Variant / 40, 8, Pen.Fill(Theme.Gold.Fade(0.85f)));
                painter.Restore();
            }
        }, alpha);
    }

    private void RefreshIf(CurrencyType type)
    {
        if (type == CurrencyType)
        {
            RefreshCurrencyText();
        }
    }

    private void RefreshCurrencyText()
    {
        int amount = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType), max = UserDataManager.Instance.GetMaxCurrencyOrProps((int)CurrencyType);
        string plain = amount.ToString(CultureInfo.InvariantCulture);
        // Tickets show their limit as well. Others stay plain up to five characters: 12345 is
        // written out, 123456 is shortened.
        m_TxtCurrency.Value = CurrencyType == CurrencyType.TravelTicket
            ? $"{GameUtility.ConversionUnitOfQuantity(amount, 4)}/{max}"
            : plain.Length <= 5 ? plain : GameUtility.ConversionUnitOfQuantity(amount, 4);
        // A store that holds anything shows a little of it.
        m_Fill = max > 0 ? MathF.Min(amount * 0.86f / max + 0.14f, 1) : 0;
    }
}
