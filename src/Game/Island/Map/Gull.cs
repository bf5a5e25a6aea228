namespace Vantry.Game;

/// <summary>A gull that crosses the view from time to time, by day only.</summary>
internal sealed class Gull
{
    private const float c_Speed = 6.5f;
    private const float c_WingbeatSeconds = 0.32f;
    private const float c_ViewMargin = 3;
    private const float c_PauseSeconds = 9;
    private const float c_FirstPauseSeconds = 2;

    private readonly SpriteNode m_Node;
    private readonly Sprite m_Up = Sprites.Get("Thing/GullUp");
    private readonly Sprite m_Down = Sprites.Get("Thing/GullDown");
    private float m_PauseLeft;
    private float m_Height;
    private float m_Age;

    public Gull(Node scene, int number)
    {
        m_Node = scene.Add(new SpriteNode(null, "Gull") { Layer = SortingLayers.Fly });
        m_PauseLeft = c_FirstPauseSeconds + c_PauseSeconds * number;
    }

    public void Update(SKRect view, bool isDay)
    {
        m_Age += Clock.Delta;
        if (m_Node.Sprite == null)
        {
            if (isDay)
            {
                Wait(view);
            }

            return;
        }

        // It beats its wings for two seconds, and then glides for two.
        m_Node.Sprite = m_Age % 4 < 2 && m_Age % c_WingbeatSeconds > c_WingbeatSeconds / 2 ? m_Down : m_Up;
        float x = m_Node.LocalPosition.X + (m_Node.FlipX ? -1 : 1) * c_Speed * Clock.Delta;
        m_Node.LocalPosition = new Vector3(x, m_Height + 1.6f * MathF.Sin(x * 0.16f), 0);
        if (x < view.Left - c_ViewMargin * 2 || x > view.Right + c_ViewMargin * 2)
        {
            m_Node.Sprite = null;
            m_PauseLeft = c_PauseSeconds * (0.6f + Random.Shared.NextSingle());
        }
    }

    // Appears at one side of the view when the pause is over.
    private void Wait(SKRect view)
    {
        m_PauseLeft -= Clock.Delta;
        if (m_PauseLeft > 0)
        {
            return;
        }

        m_Node.FlipX = Random.Shared.Next(2) == 0;
        m_Height = view.Top + view.Height * (0.25f + 0.55f * Random.Shared.NextSingle());
        m_Node.LocalPosition = new Vector3(m_Node.FlipX ? view.Right + c_ViewMargin : view.Left - c_ViewMargin, m_Height, 0);
        m_Node.Sprite = m_Up;
    }
}
