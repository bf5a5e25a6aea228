namespace Vantry.Game;

/// <summary>How an elf of the map moves, and where it looks.</summary>
public sealed class ElfEntitySpineAnim : EntitySpineAnim
{
    private const string c_Loop = "_Loop", c_SpecialLoop = "_Loop_Special";

    private Node m_Owner = null!;
    private float m_TurnX;
    private bool m_IsLeft, m_CanFly;

    public override void Init(Entity owner)
    {
        base.Init(owner);
        m_Owner = owner.Node;
        m_CanFly = owner is ElfEntity { CanFly: true };
        m_TurnX = m_Owner.Position.X;
        OnAnim_Turn(true);
    }

    /// <summary>It pops up, and walks off already.</summary>
    public void OnAnim_Appear() => skeletonAnimation?.Figure.SetAnimation(ElfBody.Appear, false, 0, 1)?.Complete += _ => EndOver();

    public void OnAnim_Idle() => Play(m_CanFly ? ElfBody.Hover : ElfBody.Idle, true);
    public void OnAnim_Walk() => Play(m_CanFly ? ElfBody.Fly : ElfBody.Walk, true);
    public void OnAnim_Gather() => Play(ElfBody.Gather, true);
    public TrackEntry? OnAnim_Cute() => Play(ElfBody.Cute, false);

    /// <summary>Figures look to the left as they are drawn.</summary>
    public void OnAnim_Turn(bool isLeft)
    {
        m_IsLeft = isLeft;
        skeletonAnimation?.Figure.ScaleX = isLeft ? 1 : -1;
    }

    /// <summary>It looks where it goes.</summary>
    public void UpdateElfTurn()
    {
        float x = m_Owner.Position.X;
        if (m_IsLeft ? x > m_TurnX : x < m_TurnX)
        {
            OnAnim_Turn(!m_IsLeft);
        }
        m_TurnX = x;
    }

    /// <param name="interactAnim">As things name it: "Interact", or with a number "Interact_2".</param>
    public TrackEntry? OnAnim_Interact(string? interactAnim) => Play(interactAnim, false);
    public TrackEntry? OnAnim_InteractSpecial(string? interactAnim) => Play(interactAnim + "_Special", false);
    public TrackEntry? OnAnim_Interact_Loop(string? interactAnim) => Play(Variant(interactAnim, c_Loop), true);

    public TrackEntry? OnAnim_Interact_Loop_Special(string? interactAnim)
    {
        string name = Variant(interactAnim, c_SpecialLoop);
        return Play(Has(name) ? name : ElfBody.InteractLoop, false);
    }

    // Whoever lacks the movement of this number has that of a smaller one.
    private string Variant(string? interactAnim, string end)
    {
        string name = interactAnim + end;
        if (interactAnim == ElfBody.Interact || Has(name))
        {
            return name;
        }
        _ = int.TryParse(interactAnim?.Split('_') is [_, var digits, ..] ? digits : "", CultureInfo.InvariantCulture, out int number);
        while (--number > 0 && !Has(name = $"{ElfBody.Interact}_{number}{end}"))
        {
        }
        return number > 0 ? name : ElfBody.Interact + end;
    }

    private bool Has(string name) => skeletonAnimation?.Figure.HasAnimation(name) == true;

    private TrackEntry? Play(string? name, bool loop) => skeletonAnimation?.Figure.SetAnimation(name ?? "", loop);
}
