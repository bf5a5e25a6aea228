namespace Vantry.Game;

// The animations of items that have a figure. For other items they do nothing.
public sealed partial class ItemEntityAnim
{
    private const string c_Idle = "Idle";
    private const string c_Interact = "Interact";
    private const string c_InteractLoop = "Interact_Loop";

    /// <summary>Called after each round in which an elf has played with the item.</summary>
    public Action<TrackEntry>? OnInteractCompleted { get; set; }

    private Figure? Figure => skeletonAnimation?.Figure ?? m_Body?.Mover;

    private ElfEntity? Elf => m_Owner.InteractiveProduceWorker is { Available: true } elf ? elf : null;

    /// <param name="isRepeatPlaySameAnim">Whether the animation starts again if it is playing already.</param>
    public TrackEntry? PlaySkeletonAnimation(string animName, bool loop, int trackIndex, bool isRepeatPlaySameAnim)
    {
        if (
            Figure is not { } figure
            || !isRepeatPlaySameAnim && figure.Current is { } current && current.Name == animName && current.Loops == loop
        )
        {
            return null;
        }

        return figure.SetAnimation(animName, loop, track: trackIndex);
    }

    public TrackEntry? PlayIdleAnim()
    {
        m_Owner.Node.Get<SpineItem>()?.SetStateByAnimation("Closed");
        // While an elf plays here, the item goes on moving with it.
        return Elf != null ? null : PlaySkeletonAnimation(c_Idle, loop: true, 0, isRepeatPlaySameAnim: false);
    }

    /// <summary>Shows that products are ready.</summary>
    public TrackEntry? PlayHarvestAnim()
    {
        m_Owner.Node.Get<SpineItem>()?.SetStateByAnimation("Opened");
        return PlaySkeletonAnimation("Harvest", loop: true, 0, isRepeatPlaySameAnim: false);
    }

    public TrackEntry? PlayFullAnim(bool loop) => PlayFromAnywhere("Full", loop);

    public TrackEntry? PlayWorkAnim(bool loop) => PlayFromAnywhere("Work", loop);

    public TrackEntry? PlayClickSpineAnim() => PlaySkeletonAnimation("Click", loop: false, 0, isRepeatPlaySameAnim: false);

    public TrackEntry? PlayClickSpecialSpineAnim() => PlaySkeletonAnimation("ClickSpecial", loop: false, 0, isRepeatPlaySameAnim: false);

    public void SetSkeletonEmptyAnimation(int trackIndex, int mixDuration) => Figure?.SetEmptyAnimation(mixDuration, trackIndex);

    /// <summary>Plays the animations of the item and of the elf that plays with it, again and again.</summary>
    /// <param name="notTransition">Whether the elf takes its pose at once, without a transition.</param>
    /// <param name="start">The part of the first animations that is left out, from 0 to 1.</param>
    public void PlayInteractAnim(bool notTransition, float start = 0)
    {
        if (Elf is not { } elf)
        {
            PlayIdleAnim();
            return;
        }

        // Played anew even if it is playing already, which also ends the cycle from before.
        var played = PlaySkeletonAnimation(c_Interact, loop: false, 0, isRepeatPlaySameAnim: true);
        elf.SpineAnim.OnAnim_Turn(true);
        var elfPlayed = elf.SpineAnim.OnAnim_Interact(m_Owner.InteractElfSpine);
        played?.TrackTime = start * played.Duration;
        elfPlayed?.TrackTime = start * elfPlayed.Duration;
        if (notTransition && elfPlayed != null)
        {
            elfPlayed.Mix = 0;
            elfPlayed.TrackTime = 0;
            elf.SpineAnim.skeletonAnimation?.Update(0);
        }

        // If the item has no figure, the elf's animation decides when a round ends.
        (played ?? elfPlayed)?.Complete += _ =>
        {
            var loop = PlayFirstOf(c_InteractLoop, c_Idle);
            var elfLoop = Elf?.SpineAnim.OnAnim_Interact_Loop(m_Owner.InteractElfSpine);
            (loop ?? elfLoop)?.Complete += entry =>
            {
                PlayInteractAnim(false);
                OnInteractCompleted?.Invoke(entry);
            };
        };
    }

    /// <summary>Plays a special round of the item and its elf, once.</summary>
    public void PlayInteractSpecialAnim(Action? onComplete, Action? onDispose)
    {
        if (Elf is not { } elf)
        {
            return;
        }

        var played = PlaySkeletonAnimation("Interact_Special", loop: false, 0, isRepeatPlaySameAnim: false);
        elf.SpineAnim.OnAnim_InteractSpecial(m_Owner.InteractElfSpine);
        played?.Complete += _ =>
        {
            var loop = PlayFirstOf("Interact_Loop_Special", c_InteractLoop, c_Idle);
            Elf?.SpineAnim.OnAnim_Interact_Loop_Special(m_Owner.InteractElfSpine);
            loop?.Complete += _ => onComplete?.Invoke();
            loop?.Disposed += _ => onDispose?.Invoke();
        };
    }

    // Begins anywhere in a loop, so that equal items don't move in step.
    private TrackEntry? PlayFromAnywhere(string animName, bool loop)
    {
        var played = PlaySkeletonAnimation(animName, loop, 0, isRepeatPlaySameAnim: false);
        played?.TrackTime = loop ? Random.Shared.NextSingle() * played.Duration : 0;
        return played;
    }

    private TrackEntry? PlayFirstOf(params ReadOnlySpan<string> names)
    {
        foreach (string name in names)
        {
            if (Figure?.HasAnimation(name) == true)
            {
                return PlaySkeletonAnimation(name, loop: false, 0, isRepeatPlaySameAnim: true);
            }
        }

        return null;
    }
}
