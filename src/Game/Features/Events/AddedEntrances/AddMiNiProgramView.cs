/*
 * Shows the rewards of one shortcut at a time and the one button that fits its state. Choose
 * stores the tab in type, lists its rewards and asks for the state, and RefreshBtnred turns the
 * answer into visible buttons and marks. Btn_Ad opens the explanation, and Btn_Reward claims; both
 * lead back to ReadEntranceInfo, so the page follows the state that is reported and does not
 * assume success.
 */
namespace Vantry.Game;

/// <summary>The page with the rewards for adding the game to the favourites and to the home screen.</summary>
public sealed class AddMiNiProgramView : ActivityUISubView
{
    private const float c_SheetHeight = 420 + Foot;

    private readonly LinearBox m_Items;
    private readonly UINode BtnAd;
    private readonly UINode BtnReward;
    private readonly UINode m_Taken;
    private readonly UINode[] m_Marks;
    /// <summary>
    /// The chosen tab: 0 for the favourites, 1 for the home screen. The same number goes to the
    /// form and to the reward request, so the order of the tabs in the constructor must match it.
    /// </summary>
    private int type;

    public AddMiNiProgramView()
    {
        var page = Add(
            new ScenePage(Texts.Get("Function/AddMiNiProgram"), Scenery.Shore with { HorizonHeight = 300 }, c_SheetHeight)
            {
                Close = CloseForm,
            }
        );
        page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(125, 190, 500),
            Ui.Hero(new ElfView(Species.Sootsel, ElfBody.Cute, 320), 2).StandingAt(375, 650)
        );
        Choice[] tabs =
        [
            new(Ui.Picture("HUD/star", 62), Texts.Get("UI/AddedEntrance/Favourites"), 200, 130),
            new(Ui.Picture("MainUI/Function/AddMiNiProgram", 62), Texts.Get("UI/AddedEntrance/HomeScreen"), 200, 130),
        ];
        m_Marks = [.. tabs.Select(static tab => tab.Add(new RedDot().AtAnchor(1, 1, 2, 2)))];
        // The two buttons and the received label share one rectangle, and RefreshBtnred leaves
        // just one of the three active.
        page.Sheet.With(
            Ui.ToggleRow(0, Choose, tabs).FromTopLeft(125, 28, 500, 136),
            Ui.Row().As(out m_Items).FromTopLeft(40, 178, 670, 112),
            Ui.Button(Texts.Get("UI/AddedEntrance/How"), Theme.Go, Btn_Ad).As(out BtnAd).FromTopLeft(165, 308, 420, 86),
            Ui.Button(Texts.Get("Common/Btn/Receive"), Theme.Buy, Btn_Reward).As(out BtnReward).FromTopLeft(165, 308, 420, 86),
            Ui.Text(Texts.Get("Common/Btn/Received"), Role.Heading, 0.5f).As(out m_Taken).FromTopLeft(165, 308, 420, 86)
        );
        m_Items.MainAlign = Align.Center;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // RefreshRed only updates the flags and the red dot, so the activity stays while the page
        // is open even when both rewards are taken. Its refresh on leaving is what lets it end.
        WhileOpen.OnEnd(ActivityMgr.Instance.Get<AddMiNiProgramActivity>().OnLeft);
        Choose(type);
    }

    private void Choose(int chosen)
    {
        type = chosen;
        var constants = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;
        m_Items.DestroyChildren();
        foreach (
            var reward in RewardInfoManager.GetRewardInfoByRewardGroupId(
                type == 0 ? constants.AddCollectFreeRewards : constants.AddHomeFreeRewards
            )
        )
        {
            m_Items.Add(UIExtension.Gift(reward, 108));
        }

        ReadEntranceInfo();
    }

    private void ReadEntranceInfo() => RegularSignInMgr.Instance.Notify_ACTIVITY_ADD_GAME_ENTRANCE_INFO(RefreshBtnred);

    private void RefreshBtnred(bool isFavouriteTaken, bool isHomeTaken)
    {
        ActivityMgr.Instance.Get<AddMiNiProgramActivity>().RefreshRed(isFavouriteTaken, isHomeTaken);
        // The flags are only ever raised here: once a launch scene has set one to 1, a later scene
        // leaves it at 1. Both are updated whichever tab is chosen.
        SettingManager.BtnAdcollectFreeRewardsStatus |= HostApp.Scene == HostApp.Favourites ? 1 : 0;
        SettingManager.BtnAdhomeFreeRewardsStatus |= HostApp.Scene == HostApp.HomeScreen ? 1 : 0;
        bool isTaken = type == 0 ? isFavouriteTaken : isHomeTaken;
        bool isAdded = (type == 0 ? SettingManager.BtnAdcollectFreeRewardsStatus : SettingManager.BtnAdhomeFreeRewardsStatus) == 1;
        m_Taken.ActiveSelf = isTaken;
        BtnReward.ActiveSelf = !isTaken && isAdded;
        BtnAd.ActiveSelf = !isTaken && !isAdded;
        // Only the chosen tab can carry a mark, and only while its reward is ready to be received.
        // With type 1 and the receive button shown, m_Marks[1] is on and m_Marks[0] is off.
        for (int i = 0; i < m_Marks.Length; i++)
        {
            m_Marks[i].ActiveSelf = i == type && BtnReward.ActiveSelf;
        }
    }

    private void Btn_Ad() => GameEntry.UI.OpenUIForm(UIFormId.AddMiNiProgramForm, new AddMiNiProgramParam(type, ReadEntranceInfo));

    private void Btn_Reward()
    {
        RegularSignInMgr.Instance.Notify_ACTIVITY_ADD_GAME_ENTRANCE_REWARD(type);
        ReadEntranceInfo();
    }
}
