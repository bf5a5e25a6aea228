/*
 * Handles the two tools, the change of rate and the way a game ends. Each tool is a mode that its
 * button switches on and off, and the two modes keep each other out: the eliminate mask and the
 * switch view are not opened together. A tool is paid for in the GameSave that records its effect,
 * so leaving a mode costs nothing. A game ends through GameOver or the settlement button; both
 * reach PlayGameOverAnim, whose routine empties the field, reports the end and loads the archive
 * again.
 */
namespace Vantry.Game;

// The tools, the rates, and the end of a game.
public sealed partial class SyntheticBigWatermelonForm
{
    /// <summary>
    /// Serves both as the seconds of one fade and as the alpha at which the line is dimmest.
    /// </summary>
    private const float c_Blink = 0.4f;
    private const float c_WakeTime = 0.2f;
    private const float c_HurriedWakeTime = 0.05f;

    private UINode m_EliminateMask = null!;
    private UINode m_SwitchView = null!;
    private Badge m_TxtEliminateNum = null!;
    private Badge m_TxtSwitchNum = null!;

    private static void OpenPropForm(CurrencyType currency) => GameEntry.UI.OpenUIForm(UIFormId.GetMatchSuperElevenPropForm, currency);

    private static DialogParams CreateQuestion(string term, Action onConfirm) =>
        new()
        {
            Mode = DialogButtons.CancelConfirm,
            Title = Texts.Get("Common/Tips"),
            Message = Texts.Get(term),
            OnClickConfirm = _ => onConfirm(),
        };

    private void BuildTools(ScenePage page)
    {
        page.Sheet.With(
            Tool(CurrencyType.MatchSuperElevenEliminateItem, out m_TxtEliminateNum)
                .Named("BtnEliminate")
                .OnClicked(OnBtnEliminate)
                .FromTopLeft(48, 36),
            Tool(CurrencyType.MatchSuperElevenSwitchItem, out m_TxtSwitchNum)
                .Named("BtnSwitch")
                .OnClicked(OnBtnSwitch)
                .FromTopLeft(184, 36),
            // A button whose label has another number doesn't take the second of two quick taps, so the rate only lies on it.
            Ui.Button("", Theme.Calm, OnBtnMode)
                .Named("BtnMode")
                .FromTopLeft(326, 40, 150, 84)
                .With(Ui.OutlinedText("", 32, Theme.Calm.Darken(0.58f)).As(out m_TxtRate).Stretched(12, 7, 12, 0)),
            Ui.Text(Texts.Get("UI/MatchSuperEleven/EnergyPerDrop"), Role.Tiny, 0.5f).FromTopLeft(306, 132, 190, 26),
            Ui.Button(Texts.Get("UI/MatchSuperEleven/WakeAll"), Theme.Buy, OnBtnSettlement)
                .Named("BtnSettlement")
                .FromTopLeft(500, 40, 210, 84)
        );
        var levels = Ui.Row();
        levels.MainAlign = Align.Center;
        for (int i = 1; i <= BallRules.LargestToDrop; i++)
        {
            // The click handler needs a copy for each round. With the loop variable itself, all
            // buttons would ask for the level after the last.
            int level = i;
            levels.Add(
                new RoundButton($"Activity/MatchSuperEleven/Small/{level}", "", Theme.Cream, 96)
                    .Named($"BtnSwitchFruit{level}")
                    .OnClicked(() => OnBtnSwitchFruit(level))
            );
        }

        m_SwitchView = page
            .Overlay.Add(Ui.Card(true).Named("SwitchView").FromTopLeft(75, 470, 600, 190))
            .With(
                Ui.Text(Texts.Get("UI/MatchSuperEleven/WhoInstead"), Role.Heading, 0.5f).Stretched(20, 130, 20, 10),
                levels.Stretched(20, 20, 20, 64)
            );

        static RoundButton Tool(CurrencyType currency, out Badge count)
        {
            count = new Badge("", Theme.Title).Sized(44, 30).AtAnchor(1, 1, 6, 4);
            return new RoundButton(currency.Picture, GameResourceMgr.GetResourceName((int)currency), Theme.Calm, 96).With(count);
        }
    }

    private void RefreshTools()
    {
        m_TxtEliminateNum.Label.Value = GameResourceMgr.GetResourceNumText((int)CurrencyType.MatchSuperElevenEliminateItem);
        m_TxtSwitchNum.Label.Value = GameResourceMgr.GetResourceNumText((int)CurrencyType.MatchSuperElevenSwitchItem);
    }

    /// <summary>
    /// Swaps what a touch does: with the mask on, the elves take presses and the touchpad is off,
    /// so choosing an elf can't drop one. All three must change together.
    /// </summary>
    private void ShowEliminateMask(bool isShown)
    {
        m_EliminateMask.ActiveSelf = isShown;
        m_TouchpadRect.ActiveSelf = !isShown;
        m_Fruits.ForEach(fruit => fruit.IsPressTarget = isShown);
    }

    private void ShowSwitchView(bool isShown) => m_SwitchView.ActiveSelf = isShown;

    private void OnBtnEliminate()
    {
        // The order of the cases matters. A second tap leaves the mode first, then an empty stock
        // leads to the offer, and only then may the mode start. While the switch view is open, a
        // tap with tools in stock does nothing.
        if (m_EliminateMask.ActiveSelf)
        {
            ShowEliminateMask(false);
        }
        else if (!GameResourceMgr.SatisfyResourceNum((int)CurrencyType.MatchSuperElevenEliminateItem, 1))
        {
            OpenPropForm(CurrencyType.MatchSuperElevenEliminateItem);
        }
        else if (!m_SwitchView.ActiveSelf)
        {
            // An elf is chosen only when all of them lie still. Otherwise the player gets a tip
            // and keeps the tool.
            if (m_FruitOf.Values.Any(static fruit => fruit.IsColliderMoving))
            {
                TipsForm.ShowMessage(Texts.Get("UI/MatchSuperEleven/ItemUseTips"));
                return;
            }

            ShowEliminateMask(true);
        }
    }

    private void OnClickFruit(SyntheticBigWatermelonFormFruits fruit)
    {
        if (m_EliminateMask.ActiveSelf)
        {
            // The elf that the dialog asks about is drawn above the others.
            fruit.SetAsLastSibling();
            var question = CreateQuestion(
                "UI/MatchSuperEleven/ItemUseRight",
                () =>
                {
                    // The answer comes later than the tap, so everything is checked again: the
                    // form may be gone, the mode left, or the elf without a body. In those cases
                    // nothing is removed and no tool is spent.
                    if (Available && m_EliminateMask.ActiveSelf && fruit.Body != null)
                    {
                        // The effect is played while the elf is still there, before RemoveFruit
                        // takes it away.
                        PlayMergeEffect(fruit);
                        RemoveFruit(fruit);
                        GameSave(BallRules.Pin, 0, new ItemNumGroup((int)CurrencyType.MatchSuperElevenEliminateItem, 1));
                        ShowEliminateMask(false);
                    }
                }
            );
            // Cancelling or closing the question puts the elf behind its siblings again. The mask
            // stays on, so another elf can be chosen at once.
            question.OnClickCancel = question.OnBtnClickClose = _ => fruit.SiblingIndex = 0;
            GameEntry.UI.OpenDialog(question);
        }
    }

    private void OnBtnSwitch()
    {
        if (m_SwitchView.ActiveSelf)
        {
            ShowSwitchView(false);
        }
        else if (!GameResourceMgr.SatisfyResourceNum((int)CurrencyType.MatchSuperElevenSwitchItem, 1))
        {
            // As with the other tool, an empty stock leads to the offer. The view opens only when
            // an elf is waiting to be dropped and the eliminate mask is off.
            OpenPropForm(CurrencyType.MatchSuperElevenSwitchItem);
        }
        else if (m_CurrFruit != null && !m_EliminateMask.ActiveSelf)
        {
            ShowSwitchView(true);
        }
    }

    private void OnBtnSwitchFruit(int level)
    {
        // Without a waiting elf that has a body there is nothing to replace, so the tap is
        // ignored.
        if (m_CurrFruit is not { Body: { } body } waiting)
        {
            return;
        }

        // Choosing the level that is already waiting would waste the tool, so the player gets a
        // tip and the view stays open.
        if (waiting.DRElevenBall!.ID == level)
        {
            TipsForm.ShowMessage(Texts.Get("UI/MatchSuperEleven/ItemUseNo"));
            return;
        }

        // The place is read before the old elf is removed, and the new one is held at the same
        // spot. The archive gets the new level before GameSave, so that the save and the waiting
        // elf agree.
        var place = body.Place;
        RemoveFruit(waiting);
        m_CurrFruit = SpawnFruit(level, place, isHeld: true, isPopping: true);
        m_CurrArchtive.NextElevenBallId = level;
        GameSave(BallRules.Swap, 0, new ItemNumGroup((int)CurrencyType.MatchSuperElevenSwitchItem, 1));
        ShowSwitchView(false);
    }

    private void OnBtnMode()
    {
        var rates = Tables.DTSuperElevenRate;
        var first = rates.DataList[0];
        // Steps to the next rate if it exists and the player's points reach its UnlockPoints,
        // otherwise back to the first. With rates 1, 2 and 3 and only 2 unlocked, taps go from 1
        // to 2 and then to 1.
        int next =
            rates.GetOrDefault(Activity.CurrModeId + 1) is { } row && GameResourceMgr.GetResourceNum(c_Points) >= row.UnlockPoints
                ? row.ID
                : first.ID;
        // Falling back to the rate already in use means that the second one is still locked, so
        // the tip names what it needs.
        if (next == Activity.CurrModeId)
        {
            var second = rates[first.ID + 1];
            TipsForm.ShowMessage(
                Texts.Get("UI/MatchSuperEleven/UnlockTips", GameResourceMgr.GetResourceName(c_Points), second.UnlockPoints, second.Rate)
            );
            return;
        }

        // The rate is selected before the archive is loaded, so that the load follows the new
        // rate.
        Activity.SelectMode(next);
        LoadArchive();
    }

    private void OnBtnSettlement()
    {
        if (m_CurrArchtive.Points == 0)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoPointsYet"));
            return;
        }

        GameEntry.UI.OpenDialog(
            CreateQuestion(
                "UI/MatchSuperEleven/IfEnd",
                () =>
                {
                    // The end may have begun while the question was open. The mask is on from its
                    // first moment, so this check keeps a second one from starting.
                    if (Available && !m_SettlementAnimMask.ActiveSelf)
                    {
                        PlayGameOverAnim(0);
                    }
                }
            )
        );
    }

    // An elf lies over the line: the line blinks, then all elves wake up and leave.
    private void GameOver(int lastFruitId)
    {
        // Set before the blinking, not only in PlayGameOverAnim, so that a settlement question
        // answered in the meantime can't start a second end.
        m_SettlementAnimMask.ActiveSelf = true;
        Tween Fade(float from, float to) => WhileOpen.Tween(from, to, c_Blink, alpha => m_ImgBoundaryLine.Alpha = alpha);
        // Four fades of 0.4 seconds make two blinks in 1.6 seconds, with the sound after the first
        // fade. The waking starts only when the sequence completes.
        m_GameEnd = WhileOpen
            .Sequence()
            .Append(Fade(1, c_Blink))
            .AppendCallback(static () => PlayUISound(SoundId.PillowsFull))
            .Append(Fade(c_Blink, 1))
            .Append(Fade(1, c_Blink))
            .Append(Fade(c_Blink, 1))
            .OnComplete(() => PlayGameOverAnim(lastFruitId));
    }

    /// <summary>
    /// GameOver passes on the id it was given, while the settlement button passes 0. That button
    /// skips the blinking, so the mask has to be set here as well.
    /// </summary>
    private void PlayGameOverAnim(int lastFruitId)
    {
        m_SettlementAnimMask.ActiveSelf = true;
        m_AimingAidLine.ActiveSelf = false;
        m_CurrFruit = null;
        // Cleared before the routine starts, so that a tap from an earlier end doesn't hurry this
        // one.
        m_IsHurried = false;
        m_GameEnd = WhileOpen.Run(WakeAll(lastFruitId));
    }

    // After a tap they leave faster.
    private IEnumerator<Wait> WakeAll(int lastFruitId)
    {
        // The array fixes which elves leave and in what order, from the greatest Y down, before
        // the first one is removed.
        foreach (var fruit in m_FruitOf.Values.OrderByDescending(static fruit => fruit.Body!.Place.Y).ToArray())
        {
            PlayMergeEffect(fruit);
            RemoveFruit(fruit);
            // The flag is read again for each elf, so a tap halfway speeds up the rest. Ten elves
            // take 2 seconds, or 0.5 if hurried from the start.
            yield return Wait.Seconds(m_IsHurried ? c_HurriedWakeTime : c_WakeTime);
        }

        // The finished game is reported with the multiplier of its own archive, so this has to
        // come before LoadArchive.
        Activity.GameOver(m_CurrArchtive.MultiplierId, lastFruitId);
        LoadArchive();
    }
}
