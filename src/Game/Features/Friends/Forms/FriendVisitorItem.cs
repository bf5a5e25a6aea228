/*
 * Fills one row of the visitor list with a name, the time of the visit, a neighbour mark, the
 * dressed role and pictures of the deeds. The constructor builds the nodes once and Init refills
 * them, so a row can serve one visitor after another. Both click handlers read m_UserId when they
 * run, and so act on the visitor shown last.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>A visitor of the player's island, and what the visitor did there. A tap opens the visitor's card.</summary>
public sealed class FriendVisitorItem : Button
{
    public const float c_Height = 146;

    /// <summary>
    /// The order is bound to the data: the picture at index i stands for the number i + 1 in
    /// VisitorsData.
    /// </summary>
    private static readonly string[] s_Deeds =
    [
        "MainUI/Function/Backpack",
        CurrencyType.HealPower.Picture,
        "HUD/letter",
        CurrencyType.YuanBao.Picture,
    ];

    private readonly Text m_NickName = Ui.Text("", Role.Body);
    private readonly Text m_LogTime = Ui.Text("", Role.Soft);
    private readonly Badge m_Mark = LastSeen.CreateNeighbourBadge(0);
    private readonly UINode[] m_LogObjs = [.. s_Deeds.Select(static picture => Ui.Picture(picture, 36))];
    private readonly UIEntityAnchoring m_SkinParent = new();
    private int m_UserId;

    public FriendVisitorItem()
        : base(nameof(FriendVisitorItem))
    {
        Clicked += () => FriendManager.Instance.ShowCard(m_UserId);
        var words = Ui.Column(Ui.Row(m_NickName, m_Mark).Sized(0, 36), m_LogTime.Sized(0, 30), Ui.Row(m_LogObjs).Sized(0, 38));
        words.Gap = 4;
        Add(
            Ui.CardRow(
                    c_Height,
                    Ui.Box(110, 130, m_SkinParent.Stretched()),
                    words.Flexible(),
                    new RoundButton("MainUI/Function/OperateMap", Texts.Get("UI/Friends/Visit"), Theme.Go, 70).OnClicked(() =>
                        FriendManager.Instance.VisitFriendMap(m_UserId, [])
                    )
                )
                .Stretched()
        );
    }

    public void Init(FRIEND_VISITORS_LIST visitor)
    {
        m_UserId = visitor.FriendUserId;
        // Escaped so that markup characters in a name appear as plain text.
        m_NickName.Value = Markup.Escape(visitor.NickName);
        m_LogTime.Value = LastSeen.DescribeVisit(visitor.CreateAt);
        m_Mark.ActiveSelf = FriendRules.IsNeighbour(m_UserId);
        for (int i = 0; i < m_LogObjs.Length; i++)
        {
            // With 1 and 3 in VisitorsData, the first and third pictures show and the others hide.
            m_LogObjs[i].ActiveSelf = visitor.VisitorsData.Contains(i + 1);
        }

        m_SkinParent.Show(
            GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.PlayerRoleId,
            role => RoleMgr.Instance.UpdateUIPlayerRole(role, [.. visitor.DressIds], isHaveBase: true)
        );
    }
}
