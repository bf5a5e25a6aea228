/*
 * Shows the friendship tree of the player or of a friend and lets the visitor water it. The tree
 * on display is fInfo, which the notes and the growth animation share; OnOpen chooses it, and
 * later changes replace it with the newer one from FriendManager. Show draws everything that
 * depends on it apart from the notes, which ResetNotes handles, and ShowWater draws the watering
 * part alone. Build creates the scene page before BuildBulletChat and BuildNotes, which add their
 * nodes to it.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>The friendship tree: water it, raise its level, and read its notes.</summary>
public partial class FriendTreeForm : UGuiForm
{
    private const float c_SheetHeight = 330;
    /// <summary>
    /// Build places the tree at this height and SetSize sets it again for each step of the
    /// animation. The two have to agree, also in the 375 across, or the tree would jump when it
    /// grows.
    /// </summary>
    private const float c_TreeFoot = 970;
    private const float c_WateringDelay = 0.3f;

    // The places of the tags around the crown. The tag with the most notes is in the middle.
    private static readonly Vector2[] s_TagPlaces =
    [
        new(372, 236),
        new(190, 310),
        new(560, 318),
        new(376, 430),
        new(120, 474),
        new(628, 486),
    ];

    /// <summary>
    /// One tag for each place, so the same index serves both arrays.
    /// </summary>
    private readonly FriendTreeTag[] tagArray = [.. s_TagPlaces.Select(static _ => new FriendTreeTag())];
    private readonly Bar levelProgressImg = new(Theme.Calm);
    private readonly LevelStar m_Level = new("", 76);
    private readonly FigureView treeSpine = FriendTreeBody.CreateView();
    private ScenePage m_ScenePage = null!;
    private TextButton waterObj = null!;
    private TextButton alreadyWaterObj = null!;
    private TextButton m_Upgrade = null!;
    private TextButton commentObj = null!;
    private UINode tagsObj = null!;
    private UINode selfObj = null!;
    private UINode callHelpObj = null!;
    private UINode clickMask = null!;
    private Text m_Watered = null!;
    private Text m_Latest = null!;
    /// <summary>
    /// This can be the very object that FriendManager holds, so changes made to it, such as a new
    /// note's count, reach the manager as well.
    /// </summary>
    private FRIEND_FESTIVE_INFO fInfo = new();

    private static FriendManager Friends => FriendManager.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    /// <summary>
    /// Decides which tree is read from FriendManager and which buttons appear. It follows fInfo, so
    /// it can change when another tree is opened.
    /// </summary>
    private bool IsOwn => fInfo.FlowerOwnerUserId == UserDataManager.Instance.GetUserId();

    protected override UINode Build()
    {
        m_ScenePage = new ScenePage(Texts.Get("UI/Friends/Tree"), SocialPlaces.Sky.Stretched(0, c_SheetHeight - 70), c_SheetHeight)
        {
            Close = Close,
        };
        m_ScenePage.Scene.With(
            treeSpine.StandingAt(375, c_TreeFoot),
            Ui.Stack(tagArray).Stretched().As(out tagsObj),
            new ElfView(Species.Petalpip, ElfBody.Gather, 176).StandingAt(170, 992),
            new ElfView(Species.Finnikin, ElfBody.Cute, 176).StandingAt(586, 994)
        );
        for (int i = 0; i < tagArray.Length; i++)
        {
            tagArray[i].HangAt(s_TagPlaces[i]);
            tagArray[i].Clicked += ShowNotes;
        }

        BuildBulletChat();
        m_ScenePage.Sheet.With(
            m_Level.FromTopLeft(38, 32, 80),
            Ui.Text("", Role.Body).As(out m_Watered).FromTopLeft(136, 30, 560, 34),
            levelProgressImg.FromTopLeft(136, 72, 576, 34),
            new Button("Latest")
                .OnClicked(ShowNotes)
                .FromTopLeft(38, 122, 674, 76)
                .With(Ui.Paragraph("", Role.Soft, 0.5f).As(out m_Latest).Stretched())
        );
        m_ScenePage.SetButtons(
            Ui.Button(Texts.Get("UI/Friends/Water"), Theme.Go, WaterOnClick, CurrencyType.HealPower.Picture).As(out waterObj),
            Ui.Button(Texts.Get("UI/Friends/GrowTree"), Theme.Calm, UpgradeOnClick).As(out m_Upgrade).Sized(220, 76),
            Ui.Button(Texts.Get("UI/Friends/LeaveNote"), Theme.Calm, CommentOnClick).As(out commentObj).Sized(240, 76)
        );
        // The second button goes into the row that SetButtons has made, so this has to come after
        // it. ShowWater activates one of the two, and they appear to be one button that changes.
        waterObj.Parent!.Add(
            Ui.Button(
                    Texts.Get("UI/Friends/WaterTomorrow"),
                    Theme.Off,
                    static () => GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.TreeHadEnough)
                )
                .As(out alreadyWaterObj)
                .Sized(0, 90)
                .Flexible()
        );
        m_ScenePage.Overlay.With(
            CreateRoundButton("HUD/letter", "UI/Friends/AllNotes", 812, 620, ShowNotes),
            Ui.Stack(
                    CreateRoundButton("MainUI/Function/WorldChat", "UI/Friends/AskForHelp", 690, 620, CallHelpOnClick).As(out callHelpObj),
                    CreateRoundButton("MainUI/Function/ItemShop", "Function/ItemShop", 690, 46, OpenShop),
                    CreateRoundButton("MainUI/Function/Friends", "UI/Friends/Visitors", 812, 46, VisitorBtnOnClick)
                )
                .Stretched()
                .As(out selfObj)
        );
        m_ScenePage.Add(HelpButton.To("Friends").AtAnchor(0, 1, 20, -20));
        BuildNotes();
        // Takes the presses while a watering or a growth animation is under way, and is hidden
        // otherwise.
        clickMask = m_ScenePage.Add(new UINode("clickMask") { IsPressTarget = true }.Stretched()).Hidden();
        return m_ScenePage;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        clickMask.ActiveSelf = false;
        // The form may have been closed during a growth animation, which leaves the tree small and
        // its parts hidden.
        EndGrowing();
        // A tree passed by the caller comes first, then that of the friend being visited, then the
        // player's own. The empty one at the end keeps the methods below free of null checks.
        fInfo = userData as FRIEND_FESTIVE_INFO ?? Friends.FriendFestiveInfo ?? Friends.OwnTree ?? new FRIEND_FESTIVE_INFO();
        Show();
        Array.ForEach(tagArray, static tag => tag.DoAnima());
        HidePages();
        ResetNotes();
        Effects.PlayInForm("FriendTree/LeavesEff", m_ScenePage.Scene);
        WhileOpen.Subscribe<FriendTreeLevelUpdateEventArgs>(OnLevelUpdate);
        WhileOpen.Subscribe<FriendTreeChangedEventArgs>(_ => OnChanged());
        // The player may have become a friend, and can leave notes then.
        Follow<GameTaskEventArgs>(OnChanged, static e => e.ConditionType == Condition.Friend);
    }

    private static Button CreateRoundButton(string picture, string term, float y, float x, Action clicked) =>
        new RoundButton(picture, Texts.Get(term), Theme.Calm).OnClicked(clicked).FromTopLeft(x, y);

    /// <summary>
    /// Leaves the notes alone, so it can run again without moving the list. The player's own tree
    /// has the upgrade, help, shop and visitor buttons, and a friend's tree has the button for a
    /// note.
    /// </summary>
    private void Show()
    {
        FriendTreeBody.SetLook(treeSpine.Figure, FriendManager.LookOf(fInfo.Level));
        ShowTags();
        selfObj.ActiveSelf = m_Upgrade.ActiveSelf = IsOwn;
        // Comparing with true also covers missing user data, which hides the button.
        commentObj.ActiveSelf = !IsOwn && Friends.FriendUserData?.IsFriend == true;
        // A level of 0 is shown as 1.
        m_Level.Level = $"{Math.Max(1, fInfo.Level)}";
        ShowWater();
    }

    // Updates the open form when the server sends new data, such as after another player's visit.
    private void OnChanged()
    {
        // An event doesn't say whose tree has changed. The owner is compared so that data about
        // another tree doesn't replace the one on display.
        if ((IsOwn ? Friends.OwnTree : Friends.FriendFestiveInfo) is not { } tree || tree.FlowerOwnerUserId != fInfo.FlowerOwnerUserId)
        {
            return;
        }

        // Has to be worked out before fInfo is replaced. It compares the IDs in order, and equal
        // ones leave the notes as they are, so that a watering doesn't throw the reader back to
        // the top of the list.
        bool isNews = !tree
            .MessageData.MessageList.Select(static note => note.MessageIndexId)
            .SequenceEqual(fInfo.MessageData.MessageList.Select(static note => note.MessageIndexId));
        fInfo = tree;
        // During the animation the new data is just stored. The animation calls Show at its end
        // and so displays it then.
        if (!IsGrowing)
        {
            Show();
        }

        if (isNews)
        {
            ResetNotes();
        }
    }

    // Shows the tags with notes first, then the others.
    private void ShowTags()
    {
        // Tags with notes keep the order of ExpressionInfo, and the first one gets the place in
        // the middle. If it holds 4 and 2, the order is 4, 2, 1, 3, 5 and so on. Those that don't
        // fit the places are not shown.
        EXPRESSION_INFO[] tags =
        [
            .. fInfo.ExpressionInfo,
            .. Enumerable
                .Range(1, TreeRules.TagCount)
                .Except(fInfo.ExpressionInfo.Select(static tag => tag.ExpressionId))
                .Select(static id => new EXPRESSION_INFO { ExpressionId = id }),
        ];
        for (int i = 0; i < tagArray.Length; i++)
        {
            tagArray[i].Init(tags[i]);
        }
    }

    private void ShowWater()
    {
        bool canWater = Friends.CanWater(fInfo);
        waterObj.ActiveSelf = canWater;
        alreadyWaterObj.ActiveSelf = !canWater;
        int maxCount = Tables.DTGlobalConstant.Data.WateredCount;
        // The needed amounts count from the very beginning of the tree, not from its last level,
        // so the amount for the level before is needed as well to show progress within this level.
        int needed = TreeRules.WateringsNeeded(Tables, fInfo.Level);
        int before = TreeRules.WateringsNeeded(Tables, fInfo.Level - 1);
        // On the player's own tree the text counts the waterings by everybody, and on a friend's
        // tree the player's own waterings of today.
        m_Watered.Value = IsOwn
            ? Texts.Get("UI/Friends/WateredByAll", fInfo.WateredQuantity, maxCount)
            : Texts.Get("UI/Friends/WateredToday", fInfo.WateringTodayStatus, Friends.DailyWaterings(fInfo));
        levelProgressImg.FillAmount = TreeRules.Progress(Tables, fInfo.Level, fInfo.WateringQuantity);
        // The tree has enough water for its next level.
        m_Upgrade.Color = needed > 0 && fInfo.WateringQuantity >= needed ? Theme.Buy : Theme.Calm;
        // With 20 needed for the level before, 50 for the next one and 35 given, the caption is
        // 15/30. If nothing more is needed there is no goal to show, and the plain total appears.
        levelProgressImg.Caption = needed == 0 ? $"{fInfo.WateringQuantity}" : $"{fInfo.WateringQuantity - before}/{needed - before}";
    }

    /// <summary>
    /// The mask goes up at once, so that a second press during the short delay can't send another
    /// request. It is taken off before the request, so waiting for the server doesn't block the
    /// form.
    /// </summary>
    private void WaterOnClick()
    {
        clickMask.ActiveSelf = true;
        // Noted at the press, so that the request and the check of its reply concern the same
        // tree.
        int owner = fInfo.FlowerOwnerUserId;
        WhileOpen.Delay(
            c_WateringDelay,
            () =>
            {
                clickMask.ActiveSelf = false;
                Friends.C_FRIEND_FESTIVE_WATERING(
                    owner,
                    reply =>
                    {
                        // The answer may come when somebody else's tree is open.
                        if (!Available || fInfo.FlowerOwnerUserId != owner)
                        {
                            return;
                        }

                        // The tree is taken from FriendManager rather than from the reply. If
                        // there is none, the form keeps the one it has.
                        if ((IsOwn ? Friends.OwnTree : Friends.FriendFestiveInfo) is { } tree)
                        {
                            fInfo = tree;
                        }

                        // Watering doesn't alter the tags or the look of the tree, so the watering
                        // part is enough.
                        ShowWater();
                        Pour();
                    }
                );
            }
        );
    }

    // Plays the animation of the watering can.
    private void Pour()
    {
        var can = m_ScenePage.Scene.Add(FriendTreeBody.CreateCan().FromTopLeft(70, 560));
        can.Figure.SetAnimation("Pour", loops: false, 0);
        PlayUISound(SoundId.Water);
        Effects.PlayInForm("FriendTree/WaterEff", m_ScenePage.Scene, new Vector2(-24, -116));
        WhileOpen.Delay(1.3f, () => Effects.PlayInForm("FriendTree/DrunkEff", m_ScenePage.Scene, new Vector2(0, -250)));
        // The can is removed after its animation. The line below removes it if the form closes
        // sooner, since it would otherwise still hang there at the next opening.
        WhileOpen.Delay(2.2f, can.Destroy);
        WhileOpen.OnEnd(can.Destroy);
    }

    private static void UpgradeOnClick() => GameEntry.UI.OpenUIForm(UIFormId.FriendTreeLevelForm);

    /// <summary>
    /// The number tells the friends form which of its lists to open.
    /// </summary>
    private static void VisitorBtnOnClick() => GameEntry.UI.OpenUIForm(UIFormId.FriendsForm, (int)FriendItemType.FriendsVisitor);

    private static void CallHelpOnClick() => GameEntry.UI.OpenUIForm(UIFormId.ShareToChatForm, new ShareToChatParam(ShareModel.FriendTree));

    private static void OpenShop() => ChannelListManager.Instance.JumpUIForm(Way.FriendsShop, 0, 0);
}
