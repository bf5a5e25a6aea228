/*
 * Attaches extras to an elf: a ring while it is selected, an emoji bubble, and a mask while a
 * guide points at it. Ring and mask are separate entities known here only by serial ids, where 0
 * means that none was requested. Showing stores a new id, and hiding resets it to 0. FollowElf
 * moves the ring and the bubbles to the elf's current position, while the mask is attached to the
 * elf once it is shown.
 */
namespace Vantry.Game;

// What an elf shows besides its figure: the ring of a selected elf, its speech, and what guides make it do.
public partial class ElfEntity
{
    /// <summary>
    /// Nearly 28 hours, so that the idle time doesn't run out during a guide.
    /// </summary>
    private const float c_GuideSeconds = 100_000;

    private readonly EntityWidget<UIElfEmojiEntity> m_UIElfEmoji = new();
    private List<Action>? m_HideCheckActionList;
    private int m_SelectedEntityId;
    private int m_GuideScreenMaskId;

    private static bool RandomBool => Random.Shared.Next(2) == 1;

    /// <summary>The place where the elf stays while a guide points at it.</summary>
    internal Vector3 GuidePos { get; set; }

    public void PlayEmoji(string emojiName)
    {
        // An elf without a name to show stays silent, and so does each elf while the guide finger
        // is on.
        if (emojiName != "" && !MapGuides.Instance.IsScreenGuideFingerEnable)
        {
            m_UIElfEmoji.Show(
                "EntityUI/UIElfEmoji",
                id => new UIElfEmojiEntityData(id, Node.LocalPosition, m_SortingGroup.Layer, 10) { EmojiName = emojiName },
                "ElfEmojiUI"
            );
        }
    }

    public void PlayRestEmojiBySleepComplete() => PlayEmojiByChance(ElfInfo.DRElf.RandomRestEmojiName, isReplacing: true);

    public void PlayClickEmojiBySelectedSelf() => PlayEmojiByChance(ElfInfo.DRElf.RandomClickEmojiName, isReplacing: true);

    public void PlayWorkEmojiByHarvest() => PlayEmojiByChance(ElfInfo.DRElf.RandomWorkEmojiName, isReplacing: false);

    public void PlayEmojiByNightToDay() => PlayEmojiByChance(ElfInfo.DRElf.RandomClickEmojiName, isReplacing: false);

    public void PlayEmojiByDayToNight() => PlayEmojiByChance(ElfInfo.DRElf.RandomRestEmojiName, isReplacing: false);

    public void ShowSelected()
    {
        // A second call while the ring is up does nothing; otherwise the first ring's id would be
        // overwritten and HideSelected couldn't reach it.
        if (m_SelectedEntityId == 0)
        {
            GameEntry.Sound.PlaySound(SoundId.Elf, Node);
            m_SelectedEntityId = GameEntry.Entity.GenerateSerialId();
            GameEntry.Entity.ShowEntity<HighlightEntity>(
                "Tile/SelectedElfEntity",
                "Tile",
                90,
                new HighlightEntityData(m_SelectedEntityId, Node.LocalPosition)
            );
        }
    }

    public void HideSelected()
    {
        GameEntry.Entity.TryHideEntity(m_SelectedEntityId);
        m_SelectedEntityId = 0;
    }

    /// <summary>Adds an action that runs once, when the elf is hidden.</summary>
    public void AddHideCheck(Action action) => (m_HideCheckActionList ??= []).Add(action);

    /// <summary>Keeps the elf at a place while a guide points at it.</summary>
    public void SetGuideFromPos(Vector3 pos)
    {
        // Must be set first: UpdateGuidePos moves the elf there, and the mask is then created at
        // the elf's new position.
        GuidePos = pos;
        UpdateGuidePos();
        TryShowGuideMask();
    }

    public void UpdateGuidePos()
    {
        ToIdle(c_GuideSeconds);
        Node.LocalPosition = GuidePos;
        CheckPos();
    }

    public void TryShowGuideMask()
    {
        // Removes an earlier mask before its id is overwritten.
        HideGuideMask();
        m_GuideScreenMaskId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<GuideScreenMaskEntity>(
            "Tile/GuideScreenMaskEntity",
            "Tile",
            110,
            new GuideScreenMaskEntityData(m_GuideScreenMaskId, Node.LocalPosition)
            {
                IsCircle = true,
                CircleOffset = new Vector2(0, 0.5f),
                CircleScale = new Vector2(2),
                OnShow = mask => GameEntry.Entity.AttachEntity(mask, this),
            }
        );
    }

    public void HideGuideMask()
    {
        GameEntry.Entity.TryHideEntity(m_GuideScreenMaskId);
        m_GuideScreenMaskId = 0;
    }

    private void PlayEmojiByChance(string emojiName, bool isReplacing)
    {
        // Speaks in about half of the calls. Without isReplacing, a bubble that is still shown is
        // kept and no chance is drawn.
        if ((isReplacing || m_UIElfEmoji.Entity == null) && RandomBool)
        {
            PlayEmoji(emojiName);
        }
    }

    private void FollowElf()
    {
        if (m_SelectedEntityId != 0)
        {
            // The id is set as soon as the ring is requested, so the entity may not be found yet;
            // the move is then skipped.
            GameEntry.Entity.GetGameEntity(m_SelectedEntityId)?.Node.LocalPosition = Node.LocalPosition;
        }

        HarvestBubbleEntity?.SetLocalPos(GetHarvestPos());
        m_UIElfEmoji.Entity?.UpdatePos(Node.LocalPosition);
    }

    private void HideLooks(bool isShutdown)
    {
        m_UIElfEmoji.Hide(isShutdown);
        // On shutdown the ring and the mask are left alone, and their ids stay set.
        if (!isShutdown)
        {
            HideGuideMask();
            HideSelected();
        }
    }

    private void RunHideChecks()
    {
        // The list is detached before it runs, so an action that calls AddHideCheck starts a new
        // list for the next hiding instead of changing the one being iterated.
        var actions = m_HideCheckActionList;
        m_HideCheckActionList = null;
        actions?.ForEach(static action => action());
    }
}
