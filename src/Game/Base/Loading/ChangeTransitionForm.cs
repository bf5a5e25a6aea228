namespace Vantry.Game;

/// <summary>Clouds that cover the screen while the map changes.</summary>
public sealed class ChangeTransitionForm : UGuiForm
{
    private const float c_CoverTime = 1.333f;
    private const float c_UncoverTime = 0.833f;

    private readonly Curtain m_Curtain = new();
    private Owned? m_Covering;
    private Action? m_OnOpen;
    private Action? m_OnGone;
    private bool m_IsParting;

    /// <summary>Lets the clouds disappear, and then calls <c>onClose</c>. Further calls in the meantime only add their action.</summary>
    public void Close(Action? onClose)
    {
        m_OnGone += onClose;
        if (m_IsParting)
        {
            return;
        }

        m_IsParting = true;
        GameEntry.Sound.PlayUISound(SoundId.CurtainOpen);
        m_Covering?.End();
        WhileOpen
            .Tween(m_Curtain.Cover, 0, c_UncoverTime, value => m_Curtain.Cover = value)
            .SetEase(Eases.InQuad)
            .OnComplete(() =>
            {
                var onGone = m_OnGone;
                m_OnGone = null;
                onGone?.Invoke();
                Close();
            });
    }

    protected override UINode Build() => m_Curtain;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_OnOpen = userData as Action;
        m_OnGone = null;
        m_IsParting = false;
        m_Curtain.Cover = 0;
        GameEntry.Sound.PlayUISound(SoundId.CurtainClose);
        m_Covering = WhileOpen.Tween(0, 1, c_CoverTime - 0.3f, value => m_Curtain.Cover = value).SetEase(Eases.OutQuad);
        WhileOpen.Delay(c_CoverTime, () => m_OnOpen?.Invoke());
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_OnOpen = null;
        base.OnClose(isShutdown, userData);
    }

    /// <summary>Makes a change when the clouds cover the screen; at once if they already do.</summary>
    public static void RunWhenCovered(Action change)
    {
        if (GameEntry.UI.HasUIForm(Config.UIFormId.ChangeTransitionForm))
        {
            change();
        }
        else
        {
            GameEntry.UI.OpenUIForm(Config.UIFormId.ChangeTransitionForm, change);
        }
    }

    private sealed class Curtain : UINode
    {
        private const int c_Rows = 9;
        private const float c_CloudDistance = 210;
        private const float c_Sway = 14;

        public Curtain()
            : base("Curtain")
        {
            Stretch();
            IsPressTarget = true;
        }

        /// <summary>How much the clouds cover: 0 for nothing, 1 for the whole screen.</summary>
        public float Cover { get; set; }

        // The clouds catch touches in the whole window, even beside the interface.
        protected override bool HitTest(Vector2 local) => true;

        protected override void OnDraw(SKCanvas canvas, float alpha)
        {
            var rect = Rect;
            float wide = MathF.Max(rect.Width, Screen.Width / Screen.UIScale);
            if (Cover > 0.85f)
            {
                var sky = Theme.Foam.BlendRgb(Theme.Calm, 0.25f).Fade((Cover - 0.85f) / 0.15f);
                canvas.DrawRect(rect.MidX - wide / 2, rect.Top, wide, rect.Height, Pen.Fill(sky));
            }

            var cloud = Sprites.Get("Cloud/cloud");
            int columns = (int)(wide / c_CloudDistance) + 2;
            for (int i = 0; i < columns * c_Rows; i++)
            {
                // Each cloud comes from its own side. Its place varies a little, and it sways.
                float place = (i % columns + 0.5f) / columns - 0.5f;
                float row = (i / columns + 0.5f * (i % 2)) / (c_Rows - 1);
                float spread = i * 37 % 23 / 23f;
                float away = MathF.Sign(place) * (1 - Cover) * (0.55f + 0.2f * spread);
                float sway = c_Sway * MathF.Sin((float)Clock.Now * 1.3f + i);
                cloud.Draw(canvas, rect.MidX + (place + away) * wide + sway, rect.Top + row * rect.Height, 2.4f + spread);
            }
        }
    }
}
