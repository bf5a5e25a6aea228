/*
 * Runs three plays of houses and carps, which share no state with each other but follow the same
 * course. A play begins only while IsPlaying is false, sets it, starts animations and effects, and
 * schedules its end through the entity's WhileShown. That end calls OnEntityHide directly, so the
 * same method tidies up after a finished play and when the entity is hidden. The carps and the
 * incense start in PlayInteractiveAnim and may end with AskForThanks. The mirror starts by chance
 * when an interact loop completes, claims star 1 at a tap, and marks the rascal as caught only in
 * OnStarUpEffect.
 */
using MergeItem;

namespace Vantry.Game;

/// <summary>Carps that leap when they are tapped, sometimes a golden one.</summary>
public sealed class TukStarUpCtrl : StarUpCtrl
{
    private const float c_LeapHeight = 3.5f;
    private const float c_GoldenLeapHeight = 6;
    private const float c_PlaySeconds = 0.9f;

    /// <summary>
    /// The elf hidden by the current play, or null. OnEntityHide must show it again, so it is kept
    /// here and not in a local.
    /// </summary>
    private ElfEntity? m_Worker;

    public override void PlayInteractiveAnim()
    {
        if (Entity is not { } entity)
        {
            return;
        }

        if (IsPlaying)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/CarpJumping"));
            return;
        }

        IsPlaying = true;
        bool isGolden = Info.ParameterOf(Info.InteractiveStar) < Random.Shared.NextSingle();

        // An elf that plays with the carps is hidden for a moment.
        m_Worker = entity.InteractiveProduceWorker is { Available: true } worker ? worker : null;
        m_Worker?.Node.ActiveSelf = false;
        var anim = entity.AnimComponent;
        // A null result means that no click animation was started, so the leap is then made by
        // moving the figure.
        if ((isGolden ? anim.PlayClickSpecialSpineAnim() : anim.PlayClickSpineAnim()) == null)
        {
            anim.PlayLeapAnim(isGolden ? c_GoldenLeapHeight : c_LeapHeight, c_PlaySeconds);
        }

        if (isGolden)
        {
            Effects.Play("Common/HarvestEffGold", MapMgr.Instance.Root, entity.Node.LocalPosition + new Vector3(0, c_GoldenLeapHeight, 0));
        }

        // Waits for the longer of the two times, so neither way of leaping is cut off: a clip of
        // 1.4 seconds gives 1.4, one of 0.5 gives 0.9.
        entity.WhileShown.Delay(
            Math.Max(c_PlaySeconds, anim.GetAnimDuration(isGolden ? "ClickSpecial" : "Click")),
            () =>
            {
                Effects.Play("DisappearEff", MapMgr.Instance.Root, entity.Node.LocalPosition);
                anim.PlayIdleAnim();
                OnEntityHide();
                if (isGolden)
                {
                    AskForThanks();
                }
            }
        );
    }

    protected override void OnEntityHide()
    {
        // The elf may have gone during the play, so it is checked again before it is shown.
        if (m_Worker is { Available: true } worker)
        {
            worker.Node.ActiveSelf = true;
            ItemCtrl?.Entity?.AnimComponent.PlayInteractAnim(true);
        }

        // Forgetting the elf keeps a second call, when the entity is really hidden, from
        // restarting the interact animation.
        m_Worker = null;
        base.OnEntityHide();
    }
}

/// <summary>A house where the player's figure burns incense.</summary>
public sealed class CaiShenHouseStarUpCtrl : StarUpCtrl
{
    private const float c_PlaySeconds = 3.5f;
    private const float c_ArrivalDistance = 0.3f;

    private EffectNode? m_Smoke;

    public override void PlayInteractiveAnim()
    {
        if (Entity is not { } entity || ItemCtrl is not { MetaTile: { } place } item)
        {
            return;
        }

        if (IsPlaying)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/IncenseBurning"));
            return;
        }

        IsPlaying = true;
        entity.AnimComponent.PlaySkeletonAnimation(ElfBody.Interact, loop: true, 0, isRepeatPlaySameAnim: false);
        m_Smoke = Effects.Play("House/Smoke", entity.Node, new Vector3(0, 2, 0));
        m_Smoke?.Layer = SortingLayers.Effect;
        // Stays 0 if there is no figure or it is already near enough; then the worship starts
        // without waiting for a move.
        float walk = 0;
        if (RoleMgr.Instance.PlayerRole is { Available: true } role)
        {
            role.HideSelected();
            role.SpineAnim.OnAnim_Turn(!item.IsFlip);

            // The place in front of the door, a little to the side.
            var offset = item.IsFlip ? new Vector2(-item.W / 2f - 0.2f, 0.2f) : new Vector2(0.2f, 0.2f - item.H / 2f);
            var target = place.Center.ToVector2() + GameUtility.GetTileV2PosByCoord(offset.X, offset.Y);
            if (Vector2.Distance(role.Node.LocalPosition.ToVector2(), target) > c_ArrivalDistance)
            {
                role.ToAppearIdle(new Vector3(target, place.BottomPoint.Z), -1);
                // The figure vanishes and appears again at the door, so the worship waits for both
                // animations.
                walk = role.SpineAnim.GetAnimDuration_Appear() + role.SpineAnim.GetAnimDuration_Disappear();
            }
            else
            {
                role.ToIdle(-1);
            }

            entity.WhileShown.Delay(walk, () => role.SpineAnim.OnAnim_Worship());
        }

        // The incense burns its full time after the arrival: with a move of 1 second, the play
        // ends after 4.5.
        entity.WhileShown.Delay(
            walk + c_PlaySeconds,
            () =>
            {
                entity.AnimComponent.PlayIdleAnim();
                OnEntityHide();
                AskForThanks();
            }
        );
    }

    protected override void OnEntityHide()
    {
        m_Smoke?.Destroy();
        m_Smoke = null;
        // Only a running play has taken hold of the player's figure, so hiding an idle house
        // leaves it alone. The test must stand before the base call.
        if (IsPlaying)
        {
            RoleMgr.Instance.PlayerRole?.SetNextState(0);
        }

        base.OnEntityHide();
    }
}

/// <summary>A house with a rascal in its mirror. It appears while an elf plays with the house, and a tap catches it.</summary>
public sealed class MirrorHouseStarUpCtrl : StarUpCtrl
{
    private const float c_PlaySeconds = 4;
    private const float c_TouchRadius = 1.5f;

    private SpriteNode? m_Rascal;
    /// <summary>
    /// True from the reply that confirms the catch until the play ends. Later taps then only repeat
    /// the message.
    /// </summary>
    private bool m_IsArrestedTroublemaker;

    public override void OnStarUpEffect(S_ITEM_STAR_UP_EFFECT reply)
    {
        base.OnStarUpEffect(reply);
        if (reply.Star == 1)
        {
            // If the rascal has gone before the reply, the next one can be caught.
            if (m_Rascal is { } rascal)
            {
                m_IsArrestedTroublemaker = true;
                Effects.Play("DisappearEff", MapMgr.Instance.Root, rascal.Position);
                // The sprite only shrinks here. OnEntityHide destroys it when the play's time is
                // up.
                rascal.ScaleTo(0, 0.25f).SetEase(Eases.InBack);
            }

            // Most rascals carry no reward, so this text confirms the catch.
            TipsForm.ShowMessage(Texts.Get("Tips/RascalCaught"));
            RewardInfoManager.OpenRewardInfo(reply.Resource);
        }
    }

    protected override void Init()
    {
        base.Init();
        ItemCtrl!.OnEntityShow += OnEntityShow;
        ItemCtrl.OnClick += OnClick;
    }

    protected override void OnEntityHide()
    {
        m_Rascal?.Destroy();
        m_Rascal = null;
        m_IsArrestedTroublemaker = false;
        base.OnEntityHide();
    }

    /// <summary>
    /// The animation component belongs to the entity, which exists only while shown, so the handler
    /// is attached at each show and not in Init.
    /// </summary>
    private void OnEntityShow() => ItemCtrl?.Entity?.AnimComponent.OnInteractCompleted += _ => OnInteractLoopCompleted();

    private void OnInteractLoopCompleted()
    {
        // Not shown to guests, because they couldn't catch it.
        if (
            MapMgr.Instance.isFriendMap
            || IsPlaying
            || Entity is not { InteractiveProduceWorker.Available: true } entity
            || Info.ParameterOf(1) < Random.Shared.NextSingle()
        )
        {
            return;
        }

        IsPlaying = true;
        m_Rascal = entity.AnimComponent.AnimTarget.Add(
            new SpriteNode(Sprites.Get("EntityUI/rascal"), "Rascal")
            {
                Order = 6,
                LocalPosition = new Vector3(-1.2f, 2.6f, 0),
                LocalScale = Vector3.Zero,
            }
        );

        // The rascal is over the tile behind the house.
        m_Rascal.Attach(new CircleCollider { Radius = c_TouchRadius });
        m_Rascal.Attach(new UIButtonEntityInteractive { Clicked = OnClick });
        m_Rascal.ScaleTo(1, 0.3f).SetEase(Eases.OutBack);
        entity.AnimComponent.PlayInteractSpecialAnim(null, null);
        // Ends the play whether or not the rascal was caught, and makes the next one possible.
        entity.WhileShown.Delay(c_PlaySeconds, OnEntityHide);
    }

    private void OnClick()
    {
        // Taps on the house arrive here too, and without a rascal there is nothing to catch.
        if (!IsPlaying)
        {
            return;
        }

        if (m_IsArrestedTroublemaker)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/RascalCaught"));
            return;
        }

        Claim(1);
    }
}
