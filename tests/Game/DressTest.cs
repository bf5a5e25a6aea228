/*
 * Follows one suit from the moment it is given until after a second login. The server gives the
 * suit before the player enters; the client then has to show red dots, keep trying on apart from
 * wearing, and send the choice only when it is confirmed. Taking off a single piece goes straight
 * through the manager, and the last login shows that the server kept the result.
 */
using CommonMap;
using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class DressTest : PlayTest
{
    private const int c_Baker = 850002, c_Coat = 840203, c_Hat = 840205, c_Frock = 1100501, c_Petalpip = 100506;

    protected override bool HasElves => true;

    private static UserDataManager Player => UserDataManager.Instance;

    [Fact]
    public void A_new_suit_shows_a_red_dot_is_tried_on_and_worn_after_a_restart_too()
    {
        EnterAfter(static player =>
        {
            player.Data.Level = 20;
            player.Give(c_Baker, 1, new RESOURCE());
        });
        // The player still wears the first suit with its six pieces, so the new one was given but
        // not put on.
        Assert.Equal((850001, 6), (Player.UserCurrentWholeId, Player.UserCurrentPartTypeIdDicts.Count));
        Hand.WaitFor("its red dots", static () => GameEntry.RedDot.GetValue("RoleDress.Whole") == 6 && GameEntry.RedDot.GetValue("RoleDress.Part.3") == 1);
        GameEntry.UI.OpenUIForm(UIFormId.RoleDressForm);
        Hand.WaitFor("the dressing room", static () => GameEntry.UI.HasUIForm(UIFormId.RoleDressForm));
        Hand.Wait(1);
        Hand.Tap(GameEntry.ConfigTable.Tables.GetItemName(c_Baker));
        // What is tried on isn't worn yet.
        Hand.Wait(1);
        Assert.Equal(850001, Player.UserCurrentWholeId);
        // Looking at the suit has cleared its dots, although nothing is confirmed yet.
        Assert.Equal(0, GameEntry.RedDot.GetValue("RoleDress.Whole"));
        Hand.Tap("m_BtnConfirm");
        Hand.WaitFor("the other suit", static () => Player.UserCurrentWholeId == c_Baker);

        // One piece comes off again; a face can't.
        Player.NotifyUSER_PROTAGONIST_SET_DRESS(0, 840202, c_Coat, 840204, 0, 840206, static () => { });
        Hand.WaitFor("no hat", static () => !Player.UserCurrentPartTypeIdDicts.ContainsKey(5));
        // Places one and five were both sent as zero. The hat is gone, but the face is back at
        // 840201.
        Assert.Equal(840201, Player.UserCurrentPartTypeIdDicts[1]);
        Enter();
        // Sorted by the kind of piece, because a dictionary promises no order; five are left,
        // without the hat.
        Assert.Equal([840201, 840202, c_Coat, 840204, 840206], Player.UserCurrentPartTypeIdDicts.OrderBy(static part => part.Key).Select(static part => part.Value));
        Assert.False(Player.IsCurrentUsePartById(c_Hat));
        Assert.Equal(0, GameEntry.RedDot.GetValue("RoleDress"));
        Assert.NotNull(RoleMgr.Instance.PlayerRole);
        Assert.Empty(Errors);
    }
}
