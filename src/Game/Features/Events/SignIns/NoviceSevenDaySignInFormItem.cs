/*
 * Shows one sign-in day as a figure with gifts, a label, a tick and a red dot, and calls back when
 * a claimable day is tapped. Show compares the new state with the one in m_ItemInfo, rebuilds the
 * gifts and picks the figure's animation with the help of Motion. AnimateNextShow sets a flag that
 * the next Show with data uses up, so it has to be called before it. CloseAnim plays the way out
 * and leaves the closing to the form.
 */
namespace Vantry.Game;

/// <summary>A day of the first week, with its gifts.</summary>
public sealed class NoviceSevenDaySignInFormItem : Button
{
    private const float c_FirstGiftDelay = 0.8f;
    private const float c_SecondsBetweenGifts = 0.1f;
    private const float c_PopTime = 0.4f;
    private const float c_ShrinkTime = 0.2f;

    private readonly Figure m_Figure;
    private readonly bool m_IsLast;
    private readonly UINode m_Gifts;
    private readonly UINode m_AlreadyReceived;
    private readonly UINode m_Mark;
    private readonly Text m_TxtDay;
    /// <summary>
    /// The state of the latest Show; while it is null, a tap does nothing.
    /// </summary>
    private SignInActivityItemInfo? m_ItemInfo;
    /// <summary>
    /// A Show without data returns before it clears this, so the appearing animation waits until
    /// there is a day to show.
    /// </summary>
    private bool m_IsNew;

    /// <param name="isLast">Whether this is the last day, whose gifts lie beside the figure instead of in it.</param>
    public NoviceSevenDaySignInFormItem(Figure figure, bool isLast, Action onBtnReceiveAward)
        : base("Day")
    {
        m_Figure = figure;
        m_IsLast = isLast;
        this.Sized(isLast ? 490 : 200, isLast ? 366 : 246);
        this.With(
            isLast
                ? new FigureView(figure, 300, 232) { FigureHeight = 166 }.StandingAt(168, 366)
                : new FigureView(figure) { FigureHeight = 246 }.Stretched(),
            Ui.OutlinedText("", isLast ? 34 : 24, Theme.Ink)
                .As(out m_TxtDay)
                .FromTopLeft(isLast ? 48 : 20, isLast ? 20 : 54, isLast ? 200 : 160, isLast ? 46 : 32),
            new UINode("Gifts").As(out m_Gifts).Stretched(),
            Ui.Tick(48).As(out m_AlreadyReceived).AtAnchor(isLast ? 0.6f : 1, 0, 6, isLast ? 20 : -4),
            new RedDot().As(out m_Mark).AtAnchor(isLast ? 0.6f : 1, isLast ? 0.6f : 1, isLast ? 4 : -4, isLast ? -4 : -30)
        );
        // Reads the state at the time of the tap, so this one handler serves the item through all
        // its changes.
        Clicked += () =>
        {
            if (m_ItemInfo?.Progress == RewardState.Claimable)
            {
                onBtnReceiveAward();
            }
        };
    }

    // The animation for each state. The figure of the last day has its own.
    private string Motion
    {
        get
        {
            var progress = m_ItemInfo?.Progress;
            // The dish has no separate look for claimable: it is empty once claimed and idle
            // otherwise.
            if (m_IsLast)
            {
                return progress == RewardState.Claimed ? PrizeFigures.Empty : PrizeFigures.Idle;
            }

            return progress switch
            {
                RewardState.Claimable => "Idle1",
                RewardState.Claimed => "Idle3",
                _ => "Idle2",
            };
        }
    }

    /// <summary>Plays the appearing animation with the next <see cref="Show"/>.</summary>
    public void AnimateNextShow() => m_IsNew = true;

    public void Show(SignInActivityItemInfo? itemInfo)
    {
        // Has to be worked out before m_ItemInfo is replaced. It is true only if the day turns
        // from claimable to claimed while on show, not if that is first seen after a new opening.
        bool isTaken = m_ItemInfo?.Progress == RewardState.Claimable && itemInfo?.Progress == RewardState.Claimed && !m_IsNew;
        m_ItemInfo = itemInfo;
        ActiveSelf = itemInfo != null;
        if (itemInfo == null)
        {
            return;
        }

        m_TxtDay.Value = Texts.Get("Common/DaysCount", itemInfo.DayNum);
        m_AlreadyReceived.ActiveSelf = itemInfo.Progress == RewardState.Claimed;
        m_Mark.ActiveSelf = itemInfo.Progress == RewardState.Claimable;
        m_Gifts.DestroyChildren();
        for (int i = 0; i < itemInfo.RewardInfos.Count; i++)
        {
            var gift = UIExtension.Gift(itemInfo.RewardInfos[i], m_IsLast ? 118 : 70);
            // While the day can be taken, a tap on a gift takes the day instead of showing the gift's details.
            gift.GetInChildren<Slot>()!.IsPressTarget = itemInfo.Progress != RewardState.Claimable;
            // A bag's gifts are centred around 100, half its width. Two gifts get offsets of -37
            // and 37 and stand at 63 and 137; 2f keeps the half that an integer division would
            // lose. The dish's gifts stand below each other, 136 apart.
            m_Gifts.Add(
                m_IsLast
                    ? gift.FromTopLeft(364, 106 + i * 136)
                    : gift.CenteredAt(100 + (i - (itemInfo.RewardInfos.Count - 1) / 2f) * 74, 148)
            );
            if (itemInfo.Progress == RewardState.Claimable)
            {
                gift.Scope.OpenUIEffect("Effect/SignIn/7DSignInItemEff", new UIEffectItemParam { parent = gift });
            }

            if (m_IsNew)
            {
                // The gift starts at no size and grows after a delay that rises with its index:
                // the third one waits 0.8 + 0.1 * 2 = 1 second.
                gift.LocalScale = Vector3.Zero;
                gift.ScaleTo(1, c_PopTime).SetEase(Eases.OutBack).SetDelay(c_FirstGiftDelay + c_SecondsBetweenGifts * i);
            }
        }

        if (m_IsNew && !m_IsLast)
        {
            // The entrance is found by swapping one part of the state's animation name, so the
            // names in Motion must contain PrizeFigures.Idle. A name without it would stay as it
            // is and play once before its loop.
            m_Figure.SetAnimation(Motion.Replace(PrizeFigures.Idle, PrizeFigures.Effect, StringComparison.Ordinal), loops: false, 0);
            m_Figure.AddAnimation(Motion, loops: true);
        }
        else if (isTaken && m_IsLast)
        {
            // Only the dish has an animation for being taken. A bag goes straight to the loop of
            // its claimed state.
            m_Figure.SetAnimation(PrizeFigures.Click, loops: false);
            m_Figure.AddAnimation(Motion, loops: true);
        }
        else
        {
            m_Figure.SetAnimation(Motion, loops: true);
        }

        // Cleared after the gifts and the figure have used it, so later refreshes don't repeat the
        // entrance.
        m_IsNew = false;
    }

    public void CloseAnim()
    {
        // The dish has no exit of its own, but its gifts shrink like those of the bags.
        if (!m_IsLast)
        {
            m_Figure.SetAnimation(PrizeFigures.Exit, loops: false, 0);
        }

        foreach (var gift in m_Gifts.Children)
        {
            gift.ScaleTo(0, c_ShrinkTime);
        }
    }
}
