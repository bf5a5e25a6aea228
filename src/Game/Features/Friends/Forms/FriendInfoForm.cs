/*
 * Lays out a player's card and fills it from the FriendInfoFormParam it is opened with. Build
 * creates the scene, the buttons and the sheet with blank texts; OnOpen stores the param first,
 * fills everything from Info and ends with ShowActions. Events that arrive while the card is open
 * pass through ChangeIfShown, which drops those about other players, or lead to CheckFriend.
 * OnClose empties the places that hold figures and the epithet.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>The card of a player: profile, progress, and buttons to visit, write or become friends.</summary>
public sealed partial class FriendInfoForm : UGuiForm
{
    private const float c_SheetHeight = 560;
    /// <summary>
    /// Counted from the last tap on the button that opens the menu.
    /// </summary>
    private const float c_MorePageSeconds = 10;

    private readonly PlayerHead m_Head = new(136);
    private readonly FriendIntimacyLevelTag m_friendInitmacyLevel = new();
    private readonly UIEntityAnchoring m_EpithetParent = new();
    private readonly UIEntityAnchoring m_RoleSkinIcon = new();
    /// <summary>
    /// Runs parallel to m_ElfDisplayFieldEmptys: for each index, OnOpen shows either the elf or the
    /// picture for an empty place. Both arrays must keep the same length.
    /// </summary>
    private readonly UIEntityAnchoring[] m_ElfDisplayFieldUIEntityAnchings = UIEntityAnchoring.CreateMany(ProfileRules.MaxShownElves);
    private readonly UINode[] m_ElfDisplayFieldEmptys = new UINode[ProfileRules.MaxShownElves];
    private readonly Badge m_Mark = LastSeen.CreateNeighbourBadge(0);
    private ScenePage m_Page = null!;
    private Text m_TxtNickName = null!;
    private Text m_TxtUID = null!;
    private Text m_TxtGuild = null!;
    private Text m_TxtPower = null!;
    private Text m_TxtHandbookPoint = null!;
    private Text m_TxtComfort = null!;
    private Text m_TxtHealLand = null!;
    private Text m_TxtVipLevel = null!;
    private Image m_VipLogo = null!;
    private Button m_MoreBtn = null!;
    private Button m_StatusBtn = null!;
    private Button m_RemoveBtn = null!;
    private TextButton m_VisitBtn = null!;
    private TextButton m_AddBtn = null!;
    private TextButton m_GiftBtn = null!;
    private TextButton m_DelBtn = null!;
    private TextButton m_BlockBtn = null!;
    private TextButton m_CancelBlockBtn = null!;
    private UINode m_MoreBtnPage = null!;
    private UINode m_FriendsListRedPoint = null!;
    /// <summary>
    /// The timer that hides the menu, null until the menu is first opened.
    /// </summary>
    private Owned? m_MoreHiding;
    private FriendInfoFormParam _param = null!;

    /// <summary>
    /// Reads through _param each time, so neither Info nor m_userId can be used before OnOpen has
    /// stored the param.
    /// </summary>
    private USER_DETAIL_INFO Info => _param.info;
    private int m_userId => Info.UserId;

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("Function/Friends"), SocialPlaces.Lawn.Stretched(0, c_SheetHeight - 70), c_SheetHeight)
        {
            Close = Close,
        };
        m_Page.Scene.With(
            new SpriteView(Sprites.Get("Thing/Cottage"), 2.2f).FromTopLeft(176, 640),
            Ui.Hero(Ui.Box(420, 420, m_RoleSkinIcon.Stretched()), 2, 290).StandingAt(470, 734)
        );
        BuildActions();
        BuildSheet();
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        _param = (FriendInfoFormParam)userData!;
        // The handlers read _param, so they are subscribed here, after it is set, and not in
        // Build.
        WhileOpen.Subscribe<DeleteFriendEventArgs>(OnDeleteFriend);
        // The content of the task event is ignored; it only serves as an occasion to compare the
        // friendship with what FriendManager knows.
        WhileOpen.Subscribe<GameTaskEventArgs>(_ => CheckFriend());
        WhileOpen.Subscribe<FriendGetIntimacyRewardEventArgs>(e =>
            ChangeIfShown(e.friendUserId, () => Info.IntimacyLevelReward.Add(e.level))
        );
        // Only stores the level. The tag on the card takes it over the next time ShowActions runs.
        WhileOpen.Subscribe<IntimacyLevelUpEventArgs>(e => ChangeIfShown(e.friendID, () => Info.IntimacyLevel = e.level));
        ShopManager.ChangeVipHead(m_VipLogo, m_TxtVipLevel, Info.VipLevel, isUserSelf: false, isNeedShowZeroLevel: false);
        m_Head.Show(Info.HeadId, Info.HeadFrameId, Info.Level);
        ShowEpithet();
        // The path ends in the player's id and is the same one that the rows of the friends list
        // use, so card and list show the state of one node.
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(m_FriendsListRedPoint, $"IntimacyLevel.{m_userId}") { StartNode = FriendManager.Instance.StartNode }
        );
        // Players' names are escaped before they go into text that understands markup; otherwise a
        // name containing tags would be read as formatting.
        m_Page.Sign.SetTitle(Texts.Get("UI/Friends/IslandOf", Markup.Escape(Info.NickName)));
        m_TxtNickName.Value = Markup.Escape(Info.NickName);
        m_TxtUID.Value = $"{m_userId}";
        m_TxtGuild.Value = Info.ClubName == "" ? Texts.Get("UI/Guild/NotJoinGuild") : Markup.Escape(Info.ClubName);
        // Power and handbook points can be missing from the data, and then count as 0.
        m_TxtPower.Value = $"{Info.PowerAll ?? 0}";
        m_TxtHandbookPoint.Value = $"{Info.HandbookPoint ?? 0}";
        m_TxtComfort.Value = $"{Info.Comfort}";
        m_TxtHealLand.Value = $"{Info.MapPlotCount}";
        m_Mark.ActiveSelf = FriendRules.IsNeighbour(m_userId);
        // Places fill from the left in the order of ShowElfConfigIds. With 2 ids, places 0 and 1
        // show elves and the others the picture for an empty place; ids beyond the last place are
        // ignored.
        for (int i = 0; i < m_ElfDisplayFieldEmptys.Length; i++)
        {
            bool isShown = i < Info.ShowElfConfigIds.Count;
            m_ElfDisplayFieldEmptys[i].ActiveSelf = !isShown;
            // Cleared whether or not a new elf follows, so that none from an earlier player stays
            // in a place that is now empty.
            m_ElfDisplayFieldUIEntityAnchings[i].Clear();
            if (isShown)
            {
                m_ElfDisplayFieldUIEntityAnchings[i].Show(Info.ShowElfConfigIds[i]);
            }
        }

        // The role id is the same for each player. What sets them apart are the DressIds, which
        // the callback applies to the role it is given; they are converted to int for that.
        m_RoleSkinIcon.Show(
            GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.PlayerRoleId,
            role => RoleMgr.Instance.UpdateUIPlayerRole(role, [.. Info.DressIds.Select(static id => (int)id)], isHaveBase: true)
        );
        ShowActions();
    }

    /// <summary>
    /// The places are fields of the form and are not opened through WhileOpen, so they are emptied
    /// by hand before the base class closes the form.
    /// </summary>
    protected override void OnClose(bool isShutdown, object? userData)
    {
        foreach (var place in m_ElfDisplayFieldUIEntityAnchings.Append(m_EpithetParent).Append(m_RoleSkinIcon))
        {
            place.Clear();
        }

        base.OnClose(isShutdown, userData);
    }

    /// <summary>
    /// Leaves the texts blank and keeps those that OnOpen fills in fields, through As and the out
    /// parameters of Fact.
    /// </summary>
    private void BuildSheet()
    {
        var facts = Ui.Grid(160, 84).FromTopLeft(34, 146, 674, 90);
        facts.Gap = 11;
        facts.With(
            Fact(CurrencyType.Power.Picture, "Power", out m_TxtPower),
            Fact(CurrencyType.HandbookPoint.Picture, "HandbookPoint", out m_TxtHandbookPoint),
            Fact(CurrencyType.Comfort.Picture, "Comfort", out m_TxtComfort),
            Fact("Tile/light", "HealLand", out m_TxtHealLand)
        );
        var sheet = m_Page.Sheet.With(
            m_Head.FromTopLeft(38, -34),
            Ui.Row(Ui.Text("", Role.Heading).As(out m_TxtNickName), m_Mark).FromTopLeft(186, 24, 420, 42),
            m_EpithetParent.FromTopLeft(186, 66, 200, 40),
            m_friendInitmacyLevel.FromTopLeft(186, 108, 190, 34),
            Ui.Row(Ui.Picture("MainUI/Function/SocialClub", 34), Ui.Text("", Role.Soft).As(out m_TxtGuild)).FromTopLeft(400, 70, 310, 36),
            Ui.Row(Ui.Text(Texts.Get("UI/UserInfo/Number"), Role.Soft), Ui.Text("", Role.Soft).As(out m_TxtUID))
                .FromTopLeft(400, 108, 310, 34),
            new Image()
                .As(out m_VipLogo)
                .FromTopLeft(626, 24, 84, 38)
                .With(Ui.Text("", Role.Label, 0.5f).As(out m_TxtVipLevel).Stretched()),
            facts,
            new Surface("Shelf", PageSurfaces.Shelf, 16).FromTopLeft(38, 402, 674, 26)
        );
        for (int i = 0; i < m_ElfDisplayFieldEmptys.Length; i++)
        {
            // Picture and elf share the same x, so either can stand in the place. The places are
            // 135 apart: 102, 237, 372 and so on.
            sheet.With(
                Ui.Picture("Thing/Flowers", 60).As(out m_ElfDisplayFieldEmptys[i]).StandingAt(102 + i * 135, 388),
                m_ElfDisplayFieldUIEntityAnchings[i].Sized(136, 150).StandingAt(102 + i * 135, 410)
            );
        }
    }

    /// <summary>
    /// The name is part of two text keys: "Power" leads to Attr/Name/Power for the label and
    /// Attr/Desc/Power for the explanation. A new fact therefore needs both texts.
    /// </summary>
    private static Surface Fact(string picture, string name, out Text value) =>
        Ui.Card()
            .Sized(160, 84)
            .With(
                Ui.Picture(picture, 46).AtAnchor(0, 0.5f, 8),
                Ui.Text("", Role.Body).As(out value).Sized(90, 34).AtAnchor(0, 1, 60, -10),
                Ui.Text(Texts.Get("Attr/Name/" + name), Role.Tiny).Sized(90, 24).AtAnchor(0, 0, 60, 12)
            )
            .Explained("Attr/Desc/" + name);

    /// <summary>
    /// An id without a row in DTUserPersonality leaves the place empty and is logged as an error.
    /// Clearing comes first, so the epithet of an earlier player can't remain in that case.
    /// </summary>
    private void ShowEpithet()
    {
        m_EpithetParent.Clear();
        if (GameEntry.ConfigTable.Tables.DTUserPersonality.GetOrDefault(Info.EpithetId) != null)
        {
            m_EpithetParent.Show(Info.EpithetId);
        }
        else
        {
            Log.Error($"用户个性配置表不存在配置id为 {Info.EpithetId} 的配置信息");
        }
    }

    /// <summary>
    /// Events can concern any friend, and an answer may come after the form was opened for someone
    /// else. The id is therefore compared at the moment of the change, and a change for another
    /// player is dropped, not kept for later.
    /// </summary>
    private void ChangeIfShown(int userId, Action change)
    {
        if (userId == m_userId)
        {
            change();
        }
    }
}
