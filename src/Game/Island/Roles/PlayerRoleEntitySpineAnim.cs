namespace Vantry.Game;

/// <summary>The animations of a player's figure, and the direction in which it looks.</summary>
public sealed class PlayerRoleEntitySpineAnim : EntitySpineAnim
{
    private Node m_Owner = null!;
    private float m_TurnX;

    /// <summary>1 if the figure looks to the left, -1 to the right.</summary>
    private float m_TurnValue;

    public override void Init(Entity owner)
    {
        base.Init(owner);
        m_Owner = owner.Node;
        m_TurnX = m_Owner.Position.X;
        OnAnim_Turn(false);
    }

    public void OnAnim_Turn(bool isLeft)
    {
        m_TurnValue = isLeft ? 1 : -1;
        skeletonAnimation?.Figure.ScaleX = m_TurnValue;
    }

    /// <summary>Turns the figure in the direction of its movement.</summary>
    public void UpdateElfTurn()
    {
        float x = m_Owner.Position.X;
        if (m_TurnValue > 0 ? x > m_TurnX : x < m_TurnX)
        {
            OnAnim_Turn(m_TurnValue < 0);
        }

        m_TurnX = x;
    }

    public void OnAnim_Idle() => Play(ElfBody.Idle, loops: true);

    public void OnAnim_Walk() => Play(ElfBody.Walk, loops: true);

    public TrackEntry? OnAnim_Disappear() => Play(ElfBody.Disappear, loops: false);

    public TrackEntry? OnAnim_Appear() => Play(ElfBody.Appear, loops: false);

    public TrackEntry? OnAnim_Worship() => Play(ElfBody.Worship, loops: false);

    public float GetAnimDuration_Disappear() => GetAnimDuration(ElfBody.Disappear);

    public float GetAnimDuration_Appear() => GetAnimDuration(ElfBody.Appear);

    private TrackEntry? Play(string name, bool loops) => skeletonAnimation?.Figure.SetAnimation(name, loops);
}
