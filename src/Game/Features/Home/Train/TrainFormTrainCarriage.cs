using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Game;

/// <summary>A carriage in the station's form, with the good that it wants, its load or a present.</summary>
public sealed class TrainFormTrainCarriage : Button
{
    private const int c_Digits = 4;

    private readonly Rays m_Glow;
    private readonly Image m_Picture;
    private readonly Image m_CanHelpObj;
    private readonly Surface m_FullState;
    private readonly Text m_TxtNum;
    private OrderItemInfo? m_OrderItemInfo;
    private CommonRewardInfo? m_RewardInfo;
    private Action<OrderItemInfo?, TrainFormTrainCarriage>? m_OnClick;
    private bool m_IsDouble;

    public TrainFormTrainCarriage(SKColor color)
        : base("Carriage")
    {
        Add(new Rays(Lamp, 190).As(out m_Glow).FromCenter(0, -14));
        Add(new Half(color, "WagonBack", PaintBack).Stretched());
        Add(new Image().As(out m_Picture).Sized(76).AtAnchor(0.5f, 1, 0, 10));
        Add(new Half(color, "WagonFront", PaintFront).Stretched());
        Add(Ui.Text("", Role.Label, 0.5f).As(out m_TxtNum).FromTopLeft(4, 64, 114, 30));
        Add(Ui.Tick(32).As(out m_FullState).AtAnchor(1, 0, -6, 54));
        Add(Ui.Picture("EntityUI/help", 40).As(out m_CanHelpObj).AtAnchor(0, 1, -2, 10));
        Clicked += OnBtnClick;
    }

    /// <summary>Whether the carriage is selected, which a light shows.</summary>
    public bool IsChosen
    {
        set => m_Glow.ActiveSelf = value;
    }

    /// <param name="item">What the carriage wants or holds; null if it brings a present.</param>
    public void OnOpen(OrderItemInfo? item, CommonRewardInfo? reward, bool isDouble, Action<OrderItemInfo?, TrainFormTrainCarriage> onClick)
    {
        m_OrderItemInfo = item;
        m_RewardInfo = reward;
        m_IsDouble = isDouble;
        m_OnClick = onClick;
        ActiveSelf = true;
        IsChosen = false;
        m_Picture.Sprite = Sprites.Get(UIExtension.GetUIEntityAssetName(reward?.configId ?? item!.ConfigId));
        m_FullState.ActiveSelf = item?.Filled == true;
        m_CanHelpObj.ActiveSelf = item is { Filled: false, IsCallHelp: true };
        RefreshText();
    }

    public void OnClose()
    {
        ActiveSelf = false;
        m_OrderItemInfo = null;
        m_RewardInfo = null;
        m_OnClick = null;
    }

    public void RefreshText()
    {
        if (m_RewardInfo != null)
        {
            m_TxtNum.Value = GameUtility.ConversionUnitOfQuantity(m_RewardInfo.Count * (m_IsDouble ? 2 : 1), c_Digits);
        }
        else if (m_OrderItemInfo is { } item)
        {
            int have = item.Filled ? item.NeedNum : item.CurrNum;
            m_TxtNum.Value = $"<color=#{(have < item.NeedNum ? "F5634A" : "98D171")}>{have}</color>/{item.NeedNum}";
        }
    }

    public void OnBtnClick()
    {
        if (m_OrderItemInfo?.Filled != true)
        {
            m_OnClick?.Invoke(m_OrderItemInfo, this);
        }
    }

    private static void PaintBack(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawLine(rect.Left - 10, rect.Top + 88, rect.Left + 14, rect.Top + 88, Line(Stone.Darken(0.5f), 6));
        canvas.DrawShaded(Box(rect.Left + 6, rect.Top + 40, rect.Width - 12, 36, 8), key.Color.Darken(0.4f), 2.6f, 0);
    }

    private static void PaintFront(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawShaded(Box(rect.Left + 2, rect.Top + 56, rect.Width - 4, 42, 12), key.Color, 2.8f, 4);
        foreach (float x in (ReadOnlySpan<float>)[rect.Left + 28, rect.Right - 28])
        {
            canvas.DrawShaded(Oval(x, rect.Top + 99, 14, 14), Wood.Darken(0.2f), 2.6f, 3);
            canvas.DrawShaded(Oval(x, rect.Top + 99, 5, 5), Gold, 1.5f, 1);
        }
    }

    // The load is drawn between the back and the front of the carriage.
    private sealed class Half(SKColor color, string kind, Action<SKCanvas, SKRect, PaintCache.Key> paint) : UINode(kind)
    {
        protected override void OnDraw(SKCanvas canvas, float alpha) =>
            PaintCache.Draw(canvas, Rect, new PaintCache.Key(Name, Width, Height, color), 14, paint, alpha);
    }
}
