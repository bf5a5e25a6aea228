using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Game;

/// <summary>A track of the station in the form: a snail with its carriages, or one that is travelling.</summary>
public sealed class TrainFormTrain : UINode
{
    private const float c_Width = 690;
    private const float c_HeaderHeight = 46;
    private const float c_RailsHeight = 150;
    private const float c_WagonWidth = 122;
    private const float c_SnailWidth = 150;
    private const int c_Wagons = 4;

    // The same colours as on the street.
    private static readonly SKColor[] s_ShellColors = [Colors.Rgb(0xF29BB4), Colors.Rgb(0x7FB8E8), Colors.Rgb(0xF6C35B)];

    private readonly List<TrainFormTrainCarriage> m_Carriages = [];
    private readonly Surface m_Snail;
    private readonly Text m_TxtTitle;
    private readonly Text m_TxtUnlockDesc;
    private readonly UINode m_LockState;
    private readonly LinearBox m_Gifts;
    private readonly LinearBox m_CountDownObj;
    private readonly TextButton m_SpeedUpObj;
    private readonly TextButton m_BtnReward;
    private readonly Bar m_ImgProgress;
    private Action<TrainOrder, OrderItemInfo?, TrainFormTrainCarriage> m_OnBtnCarriage = null!;
    private Action<TrainOrder> m_OnSpeedUp = null!;
    private TrainBuildItemCtrl m_TrainBuildCtrl = null!;

    public TrainFormTrain(int fieldId)
        : base($"Train{fieldId}", c_Width, c_HeaderHeight + c_RailsHeight)
    {
        FieldId = fieldId;
        Preferred = new Vector2(c_Width, c_HeaderHeight + c_RailsHeight);
        var shell = s_ShellColors[(fieldId - 1) % s_ShellColors.Length];
        Add(
            Ui.Row(
                    Ui.Text("", Role.Heading).As(out m_TxtTitle),
                    Ui.Spacer(),
                    Ui.Row().As(out m_Gifts),
                    Ui.Row(
                            new Bar(Go).As(out m_ImgProgress).Sized(230, 30),
                            Ui.Button("", Calm, OnBtnSpeedUp, CurrencyType.SpeedUpTicket.Picture)
                                .As(out m_SpeedUpObj)
                                .Named("BtnSpeedUp")
                                .Sized(76, 50)
                        )
                        .As(out m_CountDownObj),
                    Ui.Button(Texts.Get("UI/TrainForm/Unpack"), Buy, () => m_Carriages[0].OnBtnClick())
                        .As(out m_BtnReward)
                        .Named("BtnReward")
                        .Sized(160, 50)
                )
                .FromTopLeft(0, 0, c_Width, c_HeaderHeight)
        );
        var rails = Add(new UINode("Rails").FromTopLeft(0, c_HeaderHeight, c_Width, c_RailsHeight));
        rails.Add(new Surface("Sleepers", PaintRails, 12).FromTopLeft(0, 118, c_Width, 24));
        rails.Add(
            new Surface("Snail", PaintSnail, 8) { Color = shell }
                .As(out m_Snail)
                .FromTopLeft(4, 16, c_SnailWidth, 112)
        );
        for (int i = 0; i < c_Wagons; i++)
        {
            m_Carriages.Add(
                rails.Add(
                    new TrainFormTrainCarriage(shell)
                        .Named($"Carriage{i + 1}")
                        .FromTopLeft(c_SnailWidth + 12 + i * (c_WagonWidth + 8), 14, c_WagonWidth, 114)
                )
            );
        }

        rails.Add(
            Ui.Row(Ui.Spacer(), Ui.Padlock(44), Ui.Text("", Role.Heading).As(out m_TxtUnlockDesc), Ui.Spacer())
                .As(out LinearBox lockState)
                .FromTopLeft(0, 40, c_Width, 60)
        );
        m_LockState = lockState;
    }

    /// <summary>The number of the track, from 1.</summary>
    public int FieldId { get; }

    /// <summary>The train's order; null while the track is closed.</summary>
    public TrainOrder? OrderInfo { get; private set; }

    private bool IsUnderWay => OrderInfo is { IsDepart: true, IsComplete: false };

    public void OnOpen(
        TrainBuildItemCtrl build,
        TrainOrder? order,
        Action<TrainOrder, OrderItemInfo?, TrainFormTrainCarriage> onBtnCarriage,
        Action<TrainOrder> onSpeedUp
    )
    {
        m_TrainBuildCtrl = build;
        OrderInfo = order;
        m_OnBtnCarriage = onBtnCarriage;
        m_OnSpeedUp = onSpeedUp;
        Refresh();
    }

    public void OnClose()
    {
        OrderInfo = null;
        CloseCarriage();
    }

    public void Refresh()
    {
        CloseCarriage();
        m_LockState.ActiveSelf = OrderInfo == null;
        m_CountDownObj.ActiveSelf = IsUnderWay;
        m_Gifts.DestroyChildren();
        m_SpeedUpObj.ActiveSelf = !MapMgr.Instance.isFriendMap;
        m_Snail.ActiveSelf = OrderInfo != null;
        m_BtnReward.ActiveSelf = OrderInfo is { IsComplete: true } && !MapMgr.Instance.isFriendMap;
        m_Snail.FromTopLeft(4, 16);
        if (OrderInfo is not { } order)
        {
            int level = GameEntry.ConfigTable.Tables.DTOrderBlock.Get(m_TrainBuildCtrl.BuildDef.BuildID, FieldId)?.UnlockCondition ?? 0;
            m_TxtTitle.Value = "";
            m_TxtUnlockDesc.Value = Texts.Get("UI/Operate/OpensAtLevel", m_TrainBuildCtrl.ItemDef.Name, level);
            return;
        }

        string state = "TrainIdle";
        int count = order.OrderItemInfos.Count;
        if (order.IsComplete)
        {
            state = "TrainBack";
            count = order.RewardInfos.Count;
        }
        else if (order.IsDepart)
        {
            state = "TrainWork";
            count = 0;
        }

        m_TxtTitle.Value = Texts.Get("UI/TrainForm/" + state);
        if (!order.IsDepart && !MapMgr.Instance.isFriendMap)
        {
            ShowGifts(order);
        }

        for (int i = 0; i < Math.Min(count, m_Carriages.Count); i++)
        {
            m_Carriages[i]
                .OnOpen(
                    order.IsComplete ? null : order.OrderItemInfos[i],
                    order.IsComplete ? order.RewardInfos[i] : null,
                    order.IsDoubleReward,
                    OnBtnCarriage
                );
        }

        Tick();
    }

    public void CloseCarriage() => m_Carriages.ForEach(static carriage => carriage.OnClose());

    public void RefreshCarriageText() => m_Carriages.ForEach(static carriage => carriage.RefreshText());

    /// <summary>Updates the progress of the trip.</summary>
    public void Tick()
    {
        if (OrderInfo is { } order && IsUnderWay)
        {
            m_ImgProgress.Caption = TimeUtility.FormatNowLeftTime_DayCh(order.EndTime);
            m_ImgProgress.FillAmount = Math.Clamp(
                (TimeUtility.GetClientEpochTimestamp() - order.DeliveryTime) / (float)Math.Max(1, order.WaitTime),
                0,
                1
            );
            m_Snail.FromTopLeft(4 + (c_Width - c_SnailWidth - 8) * (1 - m_ImgProgress.FillAmount), 16);
        }
    }

    // Whoever loads a train knows what for.
    private void ShowGifts(TrainOrder order)
    {
        m_Gifts.Add(Ui.Text(Texts.Get("UI/TrainForm/Brings"), Role.Soft));
        foreach (var gift in order.RewardInfos)
        {
            m_Gifts.Add(Ui.Picture(UIExtension.GetUIEntityAssetName(gift.configId), 40));
            m_Gifts.Add(Ui.Text($"{gift.Count}", Role.Heading));
        }
    }

    private void OnBtnCarriage(OrderItemInfo? item, TrainFormTrainCarriage carriage)
    {
        if (OrderInfo is { } order)
        {
            m_OnBtnCarriage(order, item, carriage);
        }
    }

    private void OnBtnSpeedUp()
    {
        if (OrderInfo is { } order)
        {
            m_OnSpeedUp(order);
        }
    }

    private static void PaintRails(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        for (float x = rect.Left + 8; x < rect.Right - 20; x += 38)
        {
            canvas.DrawShaded(Box(x, rect.Top + 6, 22, 13, 4), Wood, 2, 2);
        }

        canvas.DrawShaded(Box(rect.Left, rect.Top, rect.Width, 10, 5), Stone.Darken(0.25f), 2, 2);
    }

    private static void PaintSnail(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        var skin = Colors.Rgb(0xF9D7A8);
        canvas.Translate(rect.Left, rect.Top);
        foreach (float x in (ReadOnlySpan<float>)[20, 46])
        {
            canvas.DrawLine(x + 8, 62, x, 24, Line(skin.Darken(0.55f), 12));
            canvas.DrawLine(x + 8, 62, x, 24, Line(skin, 7));
        }

        using var body = OvalUnion(34, 72, 27, 26, 62, 96, 52, 13, 108, 99, 38, 9);
        canvas.DrawShaded(body, skin, 2.6f, 4);
        canvas.DrawShaded(Oval(94, 58, 43, 42), key.Color, 3, 5);
        using var spiral = Shape(b =>
        {
            b.MoveTo(94 + 33, 62);
            for (float turn = 0.2f; turn < 13; turn += 0.2f)
            {
                float r = 33 * (1 - turn / 14);
                b.LineTo(94 + MathF.Cos(turn) * r, 60 + MathF.Sin(turn) * r * 0.97f);
            }
        });
        canvas.DrawPath(spiral, Line(key.Color.Darken(0.3f), 5));
        foreach (float x in (ReadOnlySpan<float>)[19, 45])
        {
            canvas.DrawShaded(Oval(x, 20, 12, 13), White, 2.4f, 2);
            canvas.DrawCircle(x - 2, 21, 6, Fill(Plum));
            canvas.DrawCircle(x - 4, 18, 2.4f, Fill(White));
        }

        canvas.DrawOval(16, 78, 6, 4, Fill(Stop.Fade(0.55f)));
        canvas.Arc(30, 76, 9, 20, 120, Plum.Fade(0.85f), 3);
    }
}
