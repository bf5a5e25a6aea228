namespace Vantry.Game;

/// <summary>An elf on the map.</summary>
public class ElfEntity : Entity
{
    public ElfInfo ElfInfo { get; protected set; } = null!;
    public ElfEntitySpineAnim SpineAnim { get; protected set; } = null!;
    public SortingGroup m_SortingGroup { get; protected set; } = null!;

    /// <summary>The info bar shows it.</summary>
    public bool m_InfoBarShowStatus { get; set; }

    /// <summary>Who sent it to work.</summary>
    public ElfWorkingMode WorkingMode => ElfWorkingMode.Auto;

    /// <summary>It is busy with its hands, not just on its way.</summary>
    public bool IsStatusWorking => false;
    public bool IsElfWorkState => false;
    public bool Dead => false;
    public bool IsInASelectableState => false;
    public bool IsInADraggableState => false;

    public void ShowSelected()
    {
    }

    public void HideSelected()
    {
    }

    /// <summary>It follows the finger.</summary>
    public void ToDrag()
    {
    }

    public void SetBeingDrag(bool isBeingDrag)
    {
    }

    /// <summary>It works at this from now on, and gives up what it had in mind before.</summary>
    public void SetTagWorkTarget(ItemEntity target)
    {
    }

    public void UnTagWorkTarget()
    {
    }

    public void ToWork(ItemEntity target, int workingMode)
    {
    }

    /// <summary>Back to the layer of what walks, or flies.</summary>
    public void InitSortingLayer()
    {
    }
}

/// <summary>How an elf moves with what it plays with.</summary>
public sealed class ElfEntitySpineAnim : EntitySpineAnim
{
    public void OnAnim_Turn(bool isLeft) => skeletonAnimation?.Figure.ScaleX = isLeft ? 1 : -1;
    public TrackEntry? OnAnim_Interact(string? name) => Play(name);
    public TrackEntry? OnAnim_Interact_Loop(string? name) => Play(name + "_Loop");
    public TrackEntry? OnAnim_InteractSpecial(string? name) => Play(name + "_Special");
    public TrackEntry? OnAnim_Interact_Loop_Special(string? name) => Play(name + "_Loop_Special");

    private TrackEntry? Play(string? name) => skeletonAnimation?.Figure.SetAnimation(name ?? "", false);
}

/// <summary>An elf that works at a building.</summary>
public class BuildWorkElfEntity : Entity
{
    public void OnClick()
    {
    }
}
