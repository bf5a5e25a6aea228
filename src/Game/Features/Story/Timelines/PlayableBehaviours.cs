/*
 * Holds the kinds of clips that a timeline can play, and the node on which it plays effects. The
 * base class calls OnBehaviourPlay once when a clip begins, then ProcessFrame on each frame with
 * the time since its start, and OnBehaviourPause when it is left. A clip whose node has the wrong
 * type skips the work that needs that type.
 */
namespace Vantry.Game;

/// <summary>Shows or hides a picture.</summary>
internal sealed class ImagePlayableBehaviour : BasePlayableBehaviour
{
    private const float c_PopTime = 0.5f;

    protected override void OnBehaviourPlay()
    {
        if (Clip is { IsUseAnim: true, AnimClip: "Pop" })
        {
            // The node has to start at zero for the tween to 1 to be seen as a pop.
            Target.LocalScale = Vector3.Zero;
            Target.ScaleTo(1, c_PopTime).SetEase(Eases.OutBack);
        }
    }

    protected override void ProcessFrame(float time)
    {
        // Applies while the clip plays; at its end the base class decides by EndIsClose instead.
        Target.ActiveSelf = !Clip.IsClose;
        if (Clip.CharSprite == "" || Target is not Image image)
        {
            return;
        }

        image.Sprite = Sprites.Find(Clip.CharSprite);
        if (Clip.IsSetSize && image.Sprite is { } sprite)
        {
            image.SizeDelta = new Vector2(sprite.Bounds.Width, sprite.Bounds.Height);
        }
    }
}

/// <summary>Moves a node from one place to another.</summary>
internal sealed class MovePlayableBehaviour : BasePlayableBehaviour
{
    /// <summary>
    /// The start of the move, and the place restored when the timeline ends. The director ends its
    /// clips in reverse order, so after two moves of one node the start of the first is set last.
    /// </summary>
    private Vector2 m_StartMove;

    public override void OnPlayableDestroy() => Target.AnchoredPosition = m_StartMove;

    protected override void OnBehaviourPlay() => m_StartMove = Clip.UseStartPos ? Clip.StartPos.ToVector2() : Target.AnchoredPosition;

    protected override void ProcessFrame(float time)
    {
        Target.ActiveSelf = true;
        // The base class limits time to the length, so the node never passes its goal: 1 of 4
        // seconds gives a quarter of the way. A clip without length goes straight to the end
        // instead of dividing by zero.
        Target.AnchoredPosition = Vector2.Lerp(m_StartMove, Clip.EndPos.ToVector2(), Clip.Length > 0 ? time / Clip.Length : 1);
    }
}

/// <summary>Shows a text.</summary>
internal sealed class TextPlayableBehaviour : BasePlayableBehaviour
{
    protected override void ProcessFrame(float time)
    {
        Target.ActiveSelf = true;
        // The text may be the node itself or lie below it.
        if ((Target as Text ?? Target.GetInChildren<Text>(true)) is { } text)
        {
            text.Value = Clip.dialogStr == "" ? "" : Texts.Get(Clip.dialogStr);
        }
    }
}

/// <summary>Plays the effect of its node.</summary>
internal sealed class VFXPlayableBehaviour : BasePlayableBehaviour
{
    protected override void OnBehaviourPlay() => (Target as EffectSpot)?.Play();

    /// <summary>
    /// Also clears when the timeline is stopped early. The base method is not called, so EndIsClose
    /// has no effect here.
    /// </summary>
    protected override void OnBehaviourPause(bool isAtEnd) => (Target as EffectSpot)?.Clear();
}

/// <summary>Shows the player's figure in its current clothes.</summary>
internal sealed class RoleSkinRefreshBehaviour : BasePlayableBehaviour
{
    protected override void OnBehaviourPlay() =>
        (Target as UIEntityAnchoring)?.Show(
            GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.PlayerRoleId,
            static role =>
                RoleMgr.Instance.UpdateUIPlayerRole(role, [.. UserDataManager.Instance.UserCurrentPartTypeIdDicts.Values], isHaveBase: true)
        );
}

/// <summary>A place where a timeline can play an effect.</summary>
public sealed class EffectSpot(string effect) : UINode(nameof(EffectSpot))
{
    private EffectView? m_View;

    public void Play()
    {
        // Removes the previous view, so that a spot holds at most one.
        Clear();
        m_View = Effects.PlayInForm(effect, this);
    }

    public void Clear()
    {
        m_View?.Destroy();
        m_View = null;
    }
}
