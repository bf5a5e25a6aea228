namespace Vantry.Game;

public sealed class BuildWorkElfEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation)
{
    public required DRElfConfig ElfDef { get; init; }
    public required BuildItemEntity BuildEntity { get; init; }
    public Action? OnClick { get; init; }
    public Action<BuildWorkElfEntity>? OnShow { get; init; }
}

/// <summary>An elf that belongs to a building, as a worker or as a guest. The building decides what it does.</summary>
public class BuildWorkElfEntity : Entity
{
    private const float c_Speed = 2;
    private static readonly (float From, float To) s_RestEmojiSeconds = (15, 20);
    private static readonly (float From, float To) s_WorkEmojiSeconds = (8, 10);

    private readonly EntityWidget<UIElfEmojiEntity> m_UIElfEmoji = new();
    private readonly Scope m_Doing = new("What an elf does at a house");
    private Action? m_OnClick;

    public DRElfConfig ElfDef { get; private set; } = null!;
    public BuildItemEntity BuildEntity { get; private set; } = null!;

    /// <summary>Whether the elf neither works nor walks.</summary>
    public bool IsIdle { get; private set; }
    protected ElfEntitySpineAnim Anim { get; private set; } = null!;

    private Vector3 EmojiPlace => Node.Position with { Z = BuildEntity.Node.LocalPosition.Z };

    public virtual void OnClick() => m_OnClick?.Invoke();

    /// <param name="isPlayEmoji">Whether the elf restarts its idle animation and shows an emoji from time to time.</param>
    public void ToIdle(bool isPlayEmoji)
    {
        if (IsIdle && !isPlayEmoji)
        {
            return;
        }

        StartActivity(true);
        Anim.OnAnim_Idle();
        if (isPlayEmoji)
        {
            RepeatAtRandom(
                s_RestEmojiSeconds,
                () =>
                {
                    PlayEmoji(ElfDef.RandomRestEmojiName);
                    Anim.OnAnim_Cute()?.Complete += _ => Anim.OnAnim_Idle();
                }
            );
        }
    }

    public void ToWork(bool isPlayEmoji)
    {
        StartActivity(false);
        Anim.OnAnim_Gather();
        PlayEmoji(ElfDef.RandomWorkEmojiName);
        if (isPlayEmoji)
        {
            RepeatAtRandom(s_WorkEmojiSeconds, () => PlayEmoji(ElfDef.RandomWorkEmojiName));
        }
    }

    /// <summary>Walks along points that are relative to the building.</summary>
    public void MoveTo(IEnumerable<Vector2> paths, Action? onArrivalTerminal = null)
    {
        StartActivity(false);
        Anim.OnAnim_Walk();
        Anim.SetWalkSpeed(c_Speed);
        m_Doing.EachFrame(() =>
        {
            Anim.UpdateElfTurn();
            m_UIElfEmoji.Entity?.UpdatePos(EmojiPlace);
        });
        var walk = m_Doing.Sequence();
        var from = Node.LocalPosition.ToVector2();
        foreach (var point in paths)
        {
            walk.Append(Node.MoveTo(new Vector3(point, 0), Vector2.Distance(from, point) / c_Speed));
            from = point;
        }

        walk.OnComplete(() =>
        {
            ToIdle(false);
            onArrivalTerminal?.Invoke();
        });
    }

    public void Turn(bool isLeft) => Anim.OnAnim_Turn(isLeft);

    public void PlayEmoji(string emojiName)
    {
        if (emojiName != "" && BuildEntity.CanShowEntityUI)
        {
            m_UIElfEmoji.Show(
                "EntityUI/UIElfEmoji",
                id => new UIElfEmojiEntityData(id, EmojiPlace, BuildEntity.SortingGroup.Layer, 10) { EmojiName = emojiName },
                "ElfEmojiUI"
            );
        }
    }

    /// <summary>Hides the widgets over the elf.</summary>
    public virtual void HideEntityUI(bool isShutdown) => m_UIElfEmoji.Hide(isShutdown);

    /// <summary>Puts the elf's widgets into the same layer as those of its building.</summary>
    public virtual void UpdateUILayer(SortingGroup group) => m_UIElfEmoji.Entity?.UpdateLayer(group);

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (BuildWorkElfEntityData)userData!;
        ElfDef = data.ElfDef;
        BuildEntity = data.BuildEntity;
        m_OnClick = data.OnClick;
        IsIdle = false;
        Anim = Node.GetOrAdd<ElfEntitySpineAnim>();
        Anim.Init(this);
        Node.GetOrAdd<BuildWorkElfEntityInteractive>().Init(this);
        ToIdle(false);
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Doing.End();
        HideEntityUI(isShutdown);
        base.OnHide(isShutdown, userData);
    }

    private void StartActivity(bool isIdle)
    {
        m_Doing.Restart();
        IsIdle = isIdle;
    }

    private void RepeatAtRandom((float From, float To) seconds, Action say) =>
        m_Doing.Delay(
            float.Lerp(seconds.From, seconds.To, Random.Shared.NextSingle()),
            () =>
            {
                say();
                RepeatAtRandom(seconds, say);
            }
        );
}

/// <summary>Forwards a tap on the elf to its building.</summary>
public sealed class BuildWorkElfEntityInteractive : EntityInteractive
{
    private BuildWorkElfEntity? m_Owner;

    public override void Init(Entity owner) => m_Owner = owner as BuildWorkElfEntity;

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel)
    {
        m_SelectedNum++;
        m_Owner?.BuildEntity.ShowHighlight(isShowToQuality: false, isForcedSetColor: false, default);
    }

    protected override void OnSelectStartFinish() => m_Owner?.BuildEntity.HideHighlight(false);

    // Not when the press begins, because that may become a drag of the map.
    protected override void OnSelectOver(float selectTime) => m_Owner?.OnClick();
}
