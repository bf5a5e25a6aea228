/*
 * Slides a winner's banner in from the right, holds it for reading, fades it out and closes it.
 * The constructor builds empty places for head, frame and texts; OnOpen attaches the view to the
 * parent from its parameter, fills those places and starts the timed sequence.
 */
namespace Vantry.Game;

/// <summary>A player who has won a pillow.</summary>
public sealed record ClawUISubViewParam(int userId, string nickName, string pillowName, int headFrameId, int headId, UINode m_parent);

/// <summary>A banner that announces the winner of a pillow to all players, and disappears by itself.</summary>
public sealed class ClawMachineUISubView : UISubViewLogic
{
    private const float c_SlideTime = 0.5f;
    private const float c_ReadingTime = 3;
    private const float c_StartX = 700;

    private readonly UINode m_HeadParent;
    private readonly UINode m_HeadFrameParent;
    private readonly Text m_TxtReceiver;
    private readonly Text m_TxtReward;

    public ClawMachineUISubView()
    {
        this.Sized(600, 110).AtAnchor(0.5f, 0.5f);
        Add(
            Ui.Card(true)
                .Stretched()
                .With(
                    Ui.Box(88, 88, new UINode().As(out m_HeadParent).Stretched(), new UINode().As(out m_HeadFrameParent).Stretched())
                        .AtAnchor(0, 0.5f, 14),
                    Ui.Text("", Role.Body).As(out m_TxtReceiver).Stretched(118, 54, 20, 10),
                    Ui.Text("", Role.Note).As(out m_TxtReward).Stretched(118, 12, 20, 56)
                )
        );
    }

    protected override void OnOpen(object? userData)
    {
        var param = (ClawUISubViewParam)userData!;
        AttachToParent(param.m_parent);
        m_TxtReceiver.Value = Texts.Get("UI/ClawMachineUISubView/Receiver", Markup.Escape(param.nickName));
        m_TxtReward.Value = Texts.Get("UI/ClawMachineUISubView/Reward", Markup.Escape(param.pillowName));
        WhileOpen.OpenUIEntity(param.headId, new UIEntityItemParam { configID = param.headId, parent = m_HeadParent });
        WhileOpen.OpenUIEntity(param.headFrameId, new UIEntityItemParam { configID = param.headFrameId, parent = m_HeadFrameParent });
        // The previous sequence ends at alpha 0, so a view that is opened again would stay
        // invisible without this.
        Alpha = 1;
        // The id is read now rather than when the sequence ends, so the closing call names the
        // showing that started it.
        int serialId = SerialId;
        // A showing takes 0.5 + 3 + 0.5 = 4 seconds. The OutBack ease carries the banner slightly
        // past 0 before it settles.
        WhileOpen
            .Sequence()
            .Append(WhileOpen.Tween(c_StartX, 0, c_SlideTime, x => AnchoredPosition = new Vector2(x, 0)).SetEase(Eases.OutBack))
            .AppendInterval(c_ReadingTime)
            .Append(WhileOpen.Tween(1, 0, c_SlideTime, alpha => Alpha = alpha))
            .OnComplete(() => GameEntry.UISubView.TryCloseUISubView(serialId));
    }
}
