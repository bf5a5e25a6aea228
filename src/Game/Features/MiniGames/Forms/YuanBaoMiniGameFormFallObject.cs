namespace Vantry.Game;

/// <summary>Something that falls until it is caught or lost.</summary>
public sealed class YuanBaoMiniGameFormFallObject : UINode
{
    private const float c_Size = 84;
    private const float c_BasinTop = -322;
    private const float c_BasinBottom = -385;
    private const float c_LostY = -552;
    private const float c_FadeTime = 0.2f;

    private readonly Action<YuanBaoMiniGameFormFallObject> m_OnCatch;
    private readonly Action<YuanBaoMiniGameFormFallObject> m_OnRecycle;
    private readonly float m_Speed;
    private bool m_IsCaught;
    private bool m_IsOver;

    public YuanBaoMiniGameFormFallObject(
        FallObjectType type,
        string icon,
        float speed,
        Action<YuanBaoMiniGameFormFallObject> onCatch,
        Action<YuanBaoMiniGameFormFallObject> onRecycle
    )
        : base("FallObject", c_Size, c_Size)
    {
        Type = type;
        m_Speed = speed;
        m_OnCatch = onCatch;
        m_OnRecycle = onRecycle;
        Alpha = 0;
        this.AtAnchor(0.5f, 0.5f);
        Add(Ui.Picture(icon).Stretched()).Swinging(14, 0.5f);
        this.FadeTo(1, c_FadeTime);
    }

    public FallObjectType Type { get; }

    public void UpdateFall(float seconds, float basinX, float basinWidth)
    {
        if (m_IsCaught)
        {
            return;
        }

        AnchoredPosition -= new Vector2(0, m_Speed * 10 * seconds);
        var place = AnchoredPosition;
        if (
            place.Y < c_Size / 2 + c_BasinTop
            && place.Y > -c_Size / 2 + c_BasinBottom
            && MathF.Abs(place.X - basinX) < (basinWidth + c_Size) / 2
        )
        {
            m_IsCaught = true;
            m_OnCatch(this);
            Leave();
        }
        else if (place.Y < c_LostY)
        {
            Leave();
        }
    }

    private void Leave()
    {
        if (!m_IsOver)
        {
            m_IsOver = true;
            this.FadeTo(0, c_FadeTime).OnComplete(() => m_OnRecycle(this));
        }
    }
}
