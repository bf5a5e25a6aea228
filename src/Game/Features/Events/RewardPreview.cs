namespace Vantry.Game;

/// <summary>A bubble that shows the rewards of something, until the next tap.</summary>
public sealed class RewardPreview : Button
{
    private const float c_GiftSize = 92;
    private const float c_Gap = 12;
    private const float c_ScreenMargin = 12;

    private readonly Surface m_Panel;

    public RewardPreview()
        : base("RewardPreview")
    {
        m_Panel = Add(new Surface("Speech", PageSurfaces.SpeechBubble, 34) { Variant = 2 });
        Clicked += () => ActiveSelf = false;
        this.OnEscape();
        ActiveSelf = false;
    }

    /// <param name="x">The middle of the object that the bubble belongs to; <c>y</c> is its upper edge.</param>
    public void Show(IReadOnlyList<CommonRewardInfo> gains, float x, float y)
    {
        float width = gains.Count * (c_GiftSize + c_Gap) + 40;
        m_Panel.DestroyChildren();
        for (int i = 0; i < gains.Count; i++)
        {
            m_Panel.Add(UIExtension.Gift(gains[i], c_GiftSize).FromTopLeft(26 + i * (c_GiftSize + c_Gap), 20, c_GiftSize));
        }

        m_Panel.FromTopLeft(Math.Clamp(x - width / 2, c_ScreenMargin, Screen.DesignSize.X - width - c_ScreenMargin), y - 150, width, 142);
        ActiveSelf = true;
    }
}
