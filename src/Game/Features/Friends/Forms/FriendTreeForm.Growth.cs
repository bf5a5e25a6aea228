/*
 * Plays the change of the tree's look after a level-up. The tree shrinks to nothing in 0.3
 * seconds, gets its new look, and grows back in 0.2 while an effect plays. The buttons, the sheet
 * and the tags are hidden and input is blocked until EndGrowing restores them, about 2.7 seconds
 * after the start.
 */
namespace Vantry.Game;

// The animation when the tree reaches a level with another look.
public partial class FriendTreeForm
{
    private const float c_ShrinkTime = 0.3f;
    private const float c_GrowTime = 0.2f;
    private const float c_EffectTime = 2.4f;

    /// <summary>
    /// The hidden tags double as the flag for a running animation. OnChanged checks it, so hiding
    /// the tags for another purpose would hold back its refresh.
    /// </summary>
    private bool IsGrowing => tagsObj.ActiveSelf == false;

    private void OnLevelUpdate(FriendTreeLevelUpdateEventArgs e)
    {
        if (!IsOwn)
        {
            return;
        }

        if (!e.needAnima)
        {
            Show();
            return;
        }

        m_ScenePage.Sheet.ActiveSelf = m_ScenePage.Overlay.ActiveSelf = tagsObj.ActiveSelf = false;
        clickMask.ActiveSelf = true;
        WhileOpen
            .Tween(1, 0, c_ShrinkTime, SetSize)
            .OnComplete(() =>
            {
                // The look changes at size 0, where the swap can't be seen.
                FriendTreeBody.SetLook(treeSpine.Figure, FriendManager.LookOf(Friends.friendTreeLevel));
                Effects.PlayInForm("FriendsFlower/FriendsFlowerLevelUp", m_ScenePage.Scene, new Vector2(0, 40));
                WhileOpen.Tween(0, 1, c_GrowTime, SetSize).SetEase(Eases.OutBack);
                WhileOpen.Delay(
                    c_EffectTime,
                    () =>
                    {
                        EndGrowing();
                        Show();
                    }
                );
            });
    }

    /// <summary>
    /// OnOpen calls this too, in case the form was closed in the middle of the animation.
    /// </summary>
    private void EndGrowing()
    {
        SetSize(1);
        m_ScenePage.Sheet.ActiveSelf = m_ScenePage.Overlay.ActiveSelf = tagsObj.ActiveSelf = true;
        clickMask.ActiveSelf = false;
    }

    // The size changes from the foot of the trunk.
    private void SetSize(float size)
    {
        treeSpine.Pivot = new Vector2(0.5f, 0);
        treeSpine.AnchoredPosition = new Vector2(375, -c_TreeFoot);
        treeSpine.LocalScale = new Vector3(size, size, 1);
    }
}
