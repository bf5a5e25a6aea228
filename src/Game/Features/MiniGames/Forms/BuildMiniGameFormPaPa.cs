namespace Vantry.Game;

/// <summary>A crate with an egg in it. It hangs, falls, and then becomes a part of the tower.</summary>
public sealed class BuildMiniGameFormPaPa : UINode
{
    public static readonly Vector2 BoxSize = new(140, 120);

    private const float c_LevelHeight = 110;
    private const float c_RestSeconds = 0.6f;

    private readonly HashSet<PhysicsBoard.PhysicsBody> m_Touched = [];
    private readonly int m_CurrLayer;
    private float m_Timer;
    private bool m_IsCompleted;

    /// <param name="level">The crate's number in the tower, from 1 on.</param>
    public BuildMiniGameFormPaPa(int configId, int level)
        : base("PaPa", BoxSize.X, BoxSize.Y)
    {
        m_CurrLayer = level;
        this.AtAnchor(0.5f, 0.5f);
        Add(new Surface("Crate", Crate, 10).Stretched());
        Add(Ui.Picture(UIExtension.GetUIEntityAssetName(configId), 92).AtAnchor(0.5f, 0.5f));
    }

    public PhysicsBoard.PhysicsBody Body { get; private set; } = null!;

    /// <summary>Whether the crate is lower than its place in the tower, because something has given way.</summary>
    public bool HasSunk => Body.Place.Y < (m_CurrLayer - 0.5f) * c_LevelHeight;

    public void StartFall(PhysicsBoard.PhysicsBody body)
    {
        Body = body;
        SyncWithBody();
    }

    public void SyncWithBody()
    {
        AnchoredPosition = Body.Place;
        this.Rotated(Body.Degrees);
    }

    /// <summary>Notes what the crate touches now. Returns true if it is the ground.</summary>
    public bool UpdateContacts(PhysicsBoard.PhysicsBody ground)
    {
        if (m_IsCompleted)
        {
            return false;
        }

        var touched = Body.Touched.ToHashSet();
        if (touched.Contains(ground))
        {
            return true;
        }

        if (touched.Except(m_Touched).Any())
        {
            m_Timer = 0;
            UGuiForm.PlayUISound(SoundId.TowerLand);
            Effects.PlayInForm("MiniGame/PaPaSmokeEff", (UINode)Parent!, Body.Place - new Vector2(0, 45));
        }

        m_Touched.Clear();
        m_Touched.UnionWith(touched);
        return false;
    }

    /// <summary>Returns true once, when the crate has rested long enough. More supports shorten the time.</summary>
    public bool TryComeToRest()
    {
        m_Timer += m_Touched.Count * PhysicsBoard.Step;
        bool isNew = !m_IsCompleted && m_Timer > c_RestSeconds;
        m_IsCompleted |= isNew;
        return isNew;
    }

    private static void Crate(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawShaded(Pen.Box(rect.Left, rect.Top, rect.Width, rect.Height, 9), Theme.Wood, 3, 4);
        canvas.DrawPlate(rect.Inset(14), 7, Theme.Wood.Darken(0.42f), Theme.Wood.Darken(0.3f), Theme.Wood.Darken(0.5f), 2);
        for (int i = 0; i < 2; i++)
        {
            float x = rect.Left + 8 + i * (rect.Width - 16);
            canvas.DrawCircle(x, rect.Top + 8, 3, Pen.Fill(Theme.FrameDark));
            canvas.DrawCircle(x, rect.Bottom - 8, 3, Pen.Fill(Theme.FrameDark));
        }
    }
}
