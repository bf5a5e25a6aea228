namespace Vantry.Game;

/// <summary>The page with the strength of the elves: a pole with a reward at each step.</summary>
public sealed class PowerGetEventView : ActivityUISubView
{
    private const float c_Step = 152;
    private const float c_Foot = 60;
    private const float c_Middle = 345;
    private const float c_Glide = 0.15f;
    private const int c_InSight = 2;

    private readonly ScrollView itemScroll;
    private readonly UINode itemParent = new("Items");
    private readonly Surface progressImg;
    private readonly Text powerNumTxt;
    private readonly FaceButton m_BtnReceive;

    public PowerGetEventView()
    {
        var place = Add(new Place(Texts.Get("Function/PowerGetEvent"), Scenery.Garden with { Depth = 300 }, 760 + Foot) { Close = CloseForm });
        place.Stage.With(new Rays(Theme.Lamp).Put(175, 60, 400), Ui.Picture("Activity/Icon/PowerGetEvent", 200).Mid(375, 250),
            new ElfView("1010", ElfBody.Cute, 190).Stand(170, 396), new ElfView("1003", ElfBody.Cute, 190).Stand(580, 396));
        float height = PowerGetActivity.Steps.Count * c_Step + c_Foot;
        itemScroll = Ui.Scroll(Ui.Box(690, height, Pole(Theme.PaperLine).Put(c_Middle - 12, 20, 24, height - 20), progressImg = Pole(Theme.Go), itemParent.Over()));
        place.Sheet.With(Ui.Text("", Role.Heading, 0.5f).As(out powerNumTxt).Put(30, 28, 690, 40), itemScroll.Put(30, 76, 690, 572),
            Ui.Button("", Theme.Buy, Activity.ReceiveReward).As(out m_BtnReceive).Put(165, 660, 420, 90));
    }

    private static PowerGetActivity Activity => ActivityMgr.Instance.Get<PowerGetActivity>();

    protected internal override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        RefreshView();
        // Scrolls to the highest step whose reward can be taken, or was.
        int waiting = Math.Max(Highest(step => !Activity.IsReceived(step.ID) && PowerGetActivity.IsReached(step)), Highest(step => Activity.IsReceived(step.ID)));
        LayoutBox.Refresh(this);
        float rest = itemScroll.MaxOffset;
        itemScroll.Offset = rest;
        if (waiting > c_InSight)
        {
            itemScroll.ScrollTo(MathF.Max(0, rest - (waiting - c_InSight) * c_Step), (waiting - c_InSight) * c_Glide);
        }
    }

    protected override void RefreshView()
    {
        powerNumTxt.Value = Texts.Say("精灵战力：{0}", UserDataManager.Instance.GetElfPower());
        itemParent.DestroyChildren();
        var steps = PowerGetActivity.Steps;
        for (int i = 0; i < steps.Count; i++)
        {
            Lay(steps[i], i);
        }

        int reached = Highest(PowerGetActivity.IsReached);
        progressImg.ActiveSelf = reached >= 0;
        progressImg.Sized(24, reached * c_Step + c_Foot + c_Step / 2).At(0, 0, c_Middle - 12);
        bool isWaiting = Highest(step => !Activity.IsReceived(step.ID) && PowerGetActivity.IsReached(step)) >= 0;
        m_BtnReceive.IsEnabled = isWaiting;
        m_BtnReceive.Label = Texts.Say(isWaiting ? "全部收下" : "精灵们还得长大些");
    }

    private static Surface Pole(SKColor color) =>
        new("Pole", static (canvas, rect, key) => canvas.Toy(Pen.Box(rect.Left, rect.Top, rect.Width, rect.Height, 12), key.Color, 3, 4), 8) { Color = color };

    private static int Highest(Func<DRPowerGet, bool> isSo) => PowerGetActivity.Steps.ToList().FindLastIndex(step => isSo(step));

    private void Lay(DRPowerGet step, int place)
    {
        bool isReached = PowerGetActivity.IsReached(step);
        bool isTaken = Activity.IsReceived(step.ID);
        var gifts = Ui.Row([.. RewardInfoManager.GetRewardInfoByRewardGroupId(step.Reward)
            .Select(gain => new GiftTap(gain, 88, isTaken ? Progress.Claimed : isReached ? Progress.Ready : Progress.Locked, Activity.ReceiveReward))]);
        gifts.Main = Align.Center;
        // The first step is at the bottom.
        float y = c_Foot + place * c_Step;
        itemParent.With(Ui.Card(isReached && !isTaken).Sized(284, 128).At(0, 0, place % 2 == 0 ? 10 : 396, y).With(gifts.Over(8, 8, 8, 8)),
            new LevelStar("", 84, isReached ? Theme.Go : Theme.Stone).At(0, 0, c_Middle - 42, y + 22),
            Ui.Shout($"{step.UnlockCondition!.C}", 24, Theme.Ink).Sized(110, 32).At(0, 0, c_Middle - 55, y + 48));
    }
}
