namespace Vantry.Game;

/// <summary>Clouds close over the screen while the map behind them changes, and part again.</summary>
public sealed class ChangeTransitionForm : UGuiForm
{
    private const float c_Cover = 1.333f, c_Uncover = 0.833f;

    private readonly Curtain m_Curtain = new();

    /// <summary>Parts the clouds, and goes on when they are gone.</summary>
    public void Close(Action? onClose)
    {
        GameEntry.Sound.PlayUISound(10007);
        WhileOpen.Tween(m_Curtain.Cover, 0, c_Uncover, value => m_Curtain.Cover = value).SetEase(Eases.InQuad).OnComplete(() =>
        {
            onClose?.Invoke();
            Close();
        });
    }

    protected override UINode Build() => m_Curtain;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Curtain.Cover = 0;
        GameEntry.Sound.PlayUISound(10006);
        WhileOpen.Tween(0, 1, c_Cover - 0.3f, value => m_Curtain.Cover = value).SetEase(Eases.OutQuad);
        WhileOpen.Delay(c_Cover, () => (userData as Action)?.Invoke());
    }

    /// <summary>Performs a change behind the clouds; at once when they are closed already.</summary>
    public static void Behind(Action change)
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
        private const int c_Clouds = 34;

        public Curtain() : base("Curtain")
        {
            Stretch();
            IsTarget = true;
        }

        /// <summary>From 0, all clouds outside, to 1, nothing to be seen.</summary>
        public float Cover { get; set; }

        protected override void OnDraw(SKCanvas canvas, float alpha)
        {
            var rect = Rect;
            if (Cover > 0.85f)
            {
                canvas.DrawRect(rect, Pen.Fill(Theme.Foam.Mix(Theme.Calm, 0.25f).Fade((Cover - 0.85f) / 0.15f)));
            }
            var cloud = Sprites.Get("Cloud/cloud");
            float wide = MathF.Max(rect.Width, rect.Height * 0.6f);
            for (int i = 0; i < c_Clouds; i++)
            {
                // From both sides in turn, with a scatter that is always the same.
                float side = i % 2 == 0 ? -1 : 1, row = i / 2 / (c_Clouds / 2f - 1), spread = (i * 37 % 23) / 23f;
                float x = rect.MidX + side * (wide * (0.08f + 0.34f * spread) + (1 - Cover) * wide * (0.75f + 0.3f * spread));
                cloud.Draw(canvas, x, rect.Top + row * rect.Height, 2.4f + spread);
            }
        }
    }
}
