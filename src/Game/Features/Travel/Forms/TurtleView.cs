/*
 * Puts a turtle together from sprites and moves them by the clock. Advance has to be called for
 * each frame; it works out the whole pose from the time and IsWalking, so no movement is stored
 * between calls.
 */
namespace Vantry.Game;

/// <summary>The turtle who carries travellers to the start of the road. Her origin is at her feet, and she walks to the left.</summary>
public sealed class TurtleView : UINode
{
    private const float c_StepSpeed = 7;
    private const float c_Swing = 16;

    /// <summary>
    /// Distance from the middle and phase of each leg. The outer two swing together and the inner
    /// two opposite to them.
    /// </summary>
    private static readonly (float X, float Phase)[] s_Legs = [(-128, 0), (-66, MathF.PI), (72, MathF.PI), (134, 0)];

    private readonly SpriteView[] m_Legs = [.. s_Legs.Select(static _ => new SpriteView(Sprites.Get("Journey/turtle/leg")))];
    private readonly SpriteView m_Head = new(Sprites.Get("Journey/turtle/head"));
    private readonly UINode m_Body = new("Body");

    public TurtleView()
        : base("Turtle", 520, 320)
    {
        Add(new Surface("Shadow", PageSurfaces.Shadow).Sized(460, 46).AtAnchor(0.5f, 0, 0, -20));
        for (int i = 0; i < m_Legs.Length; i++)
        {
            Add(m_Legs[i].AtAnchor(0.5f, 0, s_Legs[i].X, 62));
        }

        Add(m_Body.AtAnchor(0.5f, 0, 0, 14));
        m_Body.Add(new SpriteView(Sprites.Get("Journey/turtle/tail")).AtAnchor(0.5f, 0.5f, 200, 58));
        m_Body.Add(m_Head.AtAnchor(0.5f, 0.5f, -196, 74));
        m_Body.Add(new SpriteView(Sprites.Get("Journey/turtle/shell")).AtAnchor(0.5f, 0.5f));
    }

    public bool IsWalking { get; set; }

    public void Advance()
    {
        float time = (float)Clock.Now;
        for (int i = 0; i < m_Legs.Length; i++)
        {
            m_Legs[i].LocalEulerAngles = new Vector3(0, 0, IsWalking ? MathF.Sin(time * c_StepSpeed + s_Legs[i].Phase) * c_Swing : 0);
        }

        m_Head.LocalEulerAngles = new Vector3(0, 0, MathF.Sin(time * (IsWalking ? c_StepSpeed : 1.6f)) * 3);
        // The 14 repeats the height from the constructor. While walking, the body bobs twice for
        // each swing of the legs, once for either pair.
        m_Body.AnchoredPosition = new Vector2(0, 14 + MathF.Sin(time * (IsWalking ? c_StepSpeed * 2 : 1.6f)) * 3);
    }
}
