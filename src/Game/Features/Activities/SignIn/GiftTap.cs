namespace Vantry.Game;

/// <summary>A present that a tap takes while it waits; at other times the tap tells what it is.</summary>
public sealed class GiftTap : Button
{
    public GiftTap(CommonRewardInfo gift, float size, Progress progress, Action take, bool showsOne = true) : base("GiftTap")
    {
        this.Sized(size);
        Add(UIExtension.Gift(gift, size, progress, showsOne).Over());
        IsTarget = progress == Progress.Ready;
        if (IsTarget)
        {
            GetBelow<Slot>()!.IsTarget = false;
            Clicked += take;
        }
    }
}

/// <summary>How far the player is on the way to several presents.</summary>
public sealed class GiftWay : UINode
{
    private const float c_Gift = 74;
    private readonly Bar m_ProgressBar;
    private readonly UINode m_Gifts;

    public GiftWay(float width) : base("GiftWay", width, 124) =>
        this.With(new Bar(Theme.Buy).As(out m_ProgressBar).Sized(width, 22).At(0, 0, 0, 36), new UINode("Gifts").As(out m_Gifts).Over());

    /// <param name="gifts">Each at its share of the way, with the number that it takes.</param>
    public void Show(float value, IEnumerable<(float Share, int Number, CommonRewardInfo Gift, Progress Progress, Action Take)> gifts)
    {
        m_ProgressBar.Value = value;
        m_Gifts.DestroyChildren();
        foreach (var (share, number, gift, progress, take) in gifts)
        {
            float x = Width * share - c_Gift * 0.6f;
            m_Gifts.With(new GiftTap(gift, c_Gift, progress, take).At(0, 0, x, 40), Ui.Shout($"{number}", 24, Theme.Ink).Sized(c_Gift, 32).At(0, 0, x, 2));
        }
    }
}
