namespace Vantry.Game;

/// <summary>The animations of an elf on the map, and the direction in which it looks.</summary>
public sealed class ElfEntitySpineAnim : EntitySpineAnim
{
    private const string c_Loop = "_Loop";
    private const string c_SpecialLoop = "_Loop_Special";

    private Node m_Owner = null!;
    private float m_TurnX;
    private bool m_IsLeft;
    private bool m_CanFly;

    public override void Init(Entity owner)
    {
        base.Init(owner);
        m_Owner = owner.Node;
        m_CanFly = owner is ElfEntity { CanFly: true };
        m_TurnX = m_Owner.Position.X;
        OnAnim_Turn(true);
    }

    /// <summary>Plays the animation for an elf that appears, over the one for walking.</summary>
    public void OnAnim_Appear() =>
        skeletonAnimation?.Figure.SetAnimation(ElfBody.Appear, loops: false, 0, 1)?.Complete += _ => EndOverlay();

    public void OnAnim_Idle() => Play(m_CanFly ? ElfBody.Hover : ElfBody.Idle, loop: true);

    public void OnAnim_Walk() => Play(m_CanFly ? ElfBody.Fly : ElfBody.Walk, loop: true);

    public void OnAnim_Gather() => Play(ElfBody.Gather, loop: true);

    public TrackEntry? OnAnim_Cute() => Play(ElfBody.Cute, loop: false);

    /// <summary>Figures are drawn looking to the left.</summary>
    public void OnAnim_Turn(bool isLeft)
    {
        m_IsLeft = isLeft;
        skeletonAnimation?.Figure.ScaleX = isLeft ? 1 : -1;
    }

    /// <summary>Turns the elf in the direction of its movement.</summary>
    public void UpdateElfTurn()
    {
        float x = m_Owner.Position.X;
        if (m_IsLeft ? x > m_TurnX : x < m_TurnX)
        {
            OnAnim_Turn(!m_IsLeft);
        }

        m_TurnX = x;
    }

    /// <param name="interactAnim">The name in the item's row, such as "Interact" or "Interact_2".</param>
    public TrackEntry? OnAnim_Interact(string? interactAnim) => Play(interactAnim, loop: false);

    public TrackEntry? OnAnim_InteractSpecial(string? interactAnim) => Play(interactAnim + "_Special", loop: false);

    public TrackEntry? OnAnim_Interact_Loop(string? interactAnim) => Play(FindLoop(interactAnim, c_Loop), loop: true);

    public TrackEntry? OnAnim_Interact_Loop_Special(string? interactAnim)
    {
        string name = FindLoop(interactAnim, c_SpecialLoop);
        return Play(Has(name) ? name : ElfBody.InteractLoop, loop: false);
    }

    // If the elf has no animation with this number, takes one with a lower number.
    private string FindLoop(string? interactAnim, string suffix)
    {
        string name = interactAnim + suffix;
        if (interactAnim == ElfBody.Interact || Has(name))
        {
            return name;
        }

        string digits = interactAnim?.Split('_').ElementAtOrDefault(1) ?? "";
        _ = int.TryParse(digits, CultureInfo.InvariantCulture, out int number);
        for (int lower = number - 1; lower > 0; lower--)
        {
            name = $"{ElfBody.Interact}_{lower}{suffix}";
            if (Has(name))
            {
                return name;
            }
        }

        return ElfBody.Interact + suffix;
    }

    private bool Has(string name) => skeletonAnimation?.Figure.HasAnimation(name) == true;

    private TrackEntry? Play(string? name, bool loop) => skeletonAnimation?.Figure.SetAnimation(name ?? "", loop);
}
