/*
 * Lays the power steps out along a vertical pole, one row for each entry of the step table, with a
 * single button that takes all reached rewards. RefreshView rebuilds the rows, the filled part of
 * the pole and the button from the state in PowerGetActivity. OnOpen calls it first and then
 * scrolls from the bottom up to the row that matters now. A step's index in the table is its row,
 * so the table order decides the picture.
 */
namespace Vantry.Game;

/// <summary>The page with the strength of the elves: a pole with a reward at each step.</summary>
public sealed class PowerGetEventView : ActivityUISubView
{
    private const float c_StepHeight = 152;
    private const float c_BottomMargin = 60;
    private const float c_CenterX = 345;
    private const float c_SecondsPerStep = 0.15f;
    private const int c_VisibleSteps = 2;

    private readonly ScrollView itemScroll;
    private readonly UINode itemParent = new("Items");
    private readonly Surface progressImg;
    private readonly Text powerNumTxt;
    private readonly TextButton m_BtnReceive;

    public PowerGetEventView()
    {
        var page = Add(
            new ScenePage(Texts.Get("Function/PowerGetEvent"), Scenery.Garden with { HorizonHeight = 300 }, 760 + Foot)
            {
                Close = CloseForm,
            }
        );
        page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(175, 60, 400),
            Ui.Picture("Activity/Icon/PowerGetEvent", 200).CenteredAt(375, 250),
            new ElfView(Species.Sootsel, ElfBody.Cute, 190).StandingAt(170, 396),
            new ElfView(Species.Skeinlet, ElfBody.Cute, 190).StandingAt(580, 396)
        );
        // Five steps make 5 * 152 + 60 = 820, more than the 572 of the scroll area, so the page
        // then scrolls.
        float height = PowerGetActivity.Steps.Count * c_StepHeight + c_BottomMargin;
        // The filled pole gets its size and position only in RefreshView, since they depend on the
        // power.
        itemScroll = Ui.Scroll(
            Ui.Box(
                690,
                height,
                Pole(Theme.PaperLine).FromTopLeft(c_CenterX - 12, 20, 24, height - 20),
                progressImg = Pole(Theme.Go),
                itemParent.Stretched()
            )
        );
        page.Sheet.With(
            Ui.Text("", Role.Heading, 0.5f).As(out powerNumTxt).FromTopLeft(30, 28, 690, 40),
            itemScroll.FromTopLeft(30, 76, 690, 572),
            Ui.Button("", Theme.Buy, Activity.ReceiveReward).As(out m_BtnReceive).FromTopLeft(165, 660, 420, 90)
        );
    }

    private static PowerGetActivity Activity => ActivityMgr.Instance.Get<PowerGetActivity>();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        RefreshView();
        // Scrolls to the highest step whose reward can be taken, or was.
        int waiting = Math.Max(
            LastStepWhere(step => !Activity.IsReceived(step.ID) && PowerGetActivity.IsReached(step)),
            LastStepWhere(step => Activity.IsReceived(step.ID))
        );
        // MaxOffset is read next and depends on the laid-out height, so the layout has to be
        // worked out before it.
        LayoutBox.Refresh(this);
        float rest = itemScroll.MaxOffset;
        // The largest offset is the bottom of the content, where the first step stands.
        itemScroll.Offset = rest;
        if (waiting > c_VisibleSteps)
        {
            // Index 5 scrolls up (5 - 2) * 152 = 456 in 0.45 seconds. Indices up to 2 stay at the
            // bottom, and the Max with 0 stops the scroll at the top.
            itemScroll.ScrollTo(
                MathF.Max(0, rest - (waiting - c_VisibleSteps) * c_StepHeight),
                (waiting - c_VisibleSteps) * c_SecondsPerStep
            );
        }
    }

    protected override void RefreshView()
    {
        powerNumTxt.Value = Texts.Get("UI/PowerGet/ElfPower", UserDataManager.Instance.GetElfPower());
        // A card gets its state when it is made, so the steps are made anew at each refresh.
        itemParent.DestroyChildren();
        var steps = PowerGetActivity.Steps;
        for (int i = 0; i < steps.Count; i++)
        {
            AddStep(steps[i], i);
        }

        int reached = LastStepWhere(PowerGetActivity.IsReached);
        progressImg.ActiveSelf = reached >= 0;
        // Index 2 gives 2 * 152 + 60 + 76 = 440, a little above the centre of that step's star at
        // 428. Index -1 would give a negative height, but the pole is hidden then.
        progressImg.Sized(24, reached * c_StepHeight + c_BottomMargin + c_StepHeight / 2).AtAnchor(0, 0, c_CenterX - 12);
        bool isWaiting = LastStepWhere(step => !Activity.IsReceived(step.ID) && PowerGetActivity.IsReached(step)) >= 0;
        m_BtnReceive.IsEnabled = isWaiting;
        m_BtnReceive.Label = Texts.Get(isWaiting ? "UI/PowerGet/TakeAll" : "UI/PowerGet/GrowFirst");
    }

    /// <summary>
    /// The drawing function is static and captures nothing, so it gets the colour through its key.
    /// </summary>
    private static Surface Pole(SKColor color) =>
        new(
            "Pole",
            static (canvas, rect, key) => canvas.DrawShaded(Pen.Box(rect.Left, rect.Top, rect.Width, rect.Height, 12), key.Color, 3, 4),
            8
        )
        {
            Color = color,
        };

    /// <summary>
    /// Gives the index of the last match, or -1 if there is none. Callers rely on -1 being below
    /// each valid index.
    /// </summary>
    private static int LastStepWhere(Func<DRPowerGet, bool> isSo) => PowerGetActivity.Steps.ToList().FindLastIndex(step => isSo(step));

    private void AddStep(DRPowerGet step, int place)
    {
        bool isReached = PowerGetActivity.IsReached(step);
        bool isTaken = Activity.IsReceived(step.ID);
        // Taken is tested before reached, because a taken step is normally reached as well. Each
        // gift gets the same ReceiveReward as the button, which asks for no particular step.
        var gifts = Ui.Row([
            .. RewardInfoManager
                .GetRewardInfoByRewardGroupId(step.Reward)
                .Select(gain => new GiftTap(
                    gain,
                    88,
                    isTaken ? RewardState.Claimed
                        : isReached ? RewardState.Claimable
                        : RewardState.Locked,
                    Activity.ReceiveReward
                )),
        ]);
        gifts.MainAlign = Align.Center;
        // The first step is at the bottom.
        float y = c_BottomMargin + place * c_StepHeight;
        // Even places go left of the pole and odd ones right. The left card ends at 10 + 284 = 294
        // and the right one starts at 396, so the middle of the gap is 345, the pole's centre. The
        // star and the number are shifted by half their widths, 42 and 55.
        itemParent.With(
            Ui.Card(isReached && !isTaken).Sized(284, 128).AtAnchor(0, 0, place % 2 == 0 ? 10 : 396, y).With(gifts.Stretched(8, 8, 8, 8)),
            new LevelStar("", 84, isReached ? Theme.Go : Theme.Stone).AtAnchor(0, 0, c_CenterX - 42, y + 22),
            Ui.OutlinedText($"{step.UnlockCondition!.C}", 24, Theme.Ink).Sized(110, 32).AtAnchor(0, 0, c_CenterX - 55, y + 48)
        );
    }
}
