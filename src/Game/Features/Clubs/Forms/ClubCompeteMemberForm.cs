/*
 * Shows the contest's members as a scrolling list, the highest score first. Build lays out the
 * page and gives the list Bind as its cell filler. OnOpen then copies the users of the opening
 * message into modelList and sets the row count, and Bind looks each row up there by index. The
 * message has to be passed as userData, since OnOpen casts it without a check.
 */
using Club;

namespace Vantry.Game;

/// <summary>Lists the points that each member has earned in the contest.</summary>
public sealed class ClubCompeteMemberForm : UGuiForm
{
    private readonly List<CLUB_COMPETE_USER_LIST_INFO> modelList = [];
    private ListView memberAdapter = null!;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Guild/Members"), SocialPlaces.Harbour.Stretched(0, 790), 860)
        {
            MinHeight = 430,
            Close = Close,
        };
        page.Scene.With(RegattaBoat.Create("C", "Rank4", 230).StandingAt(375, 440));
        page.SetContent(
            new ListView(static () => new SocialClubMemberHolder(static who => FriendManager.Instance.ShowCard(who.UserId)), Bind)
            {
                CellSize = new Vector2(0, SocialClubMemberHolder.c_Height),
                ContentPadding = new Padding(0, 6, 12, 6),
            }.As(out memberAdapter)
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        modelList.Clear();
        // The sort is stable, so members with equal scores keep the message's order and still get
        // different places: 50, 80, 80 is shown as 80, 80, 50 at places 1, 2 and 3.
        modelList.AddRange(((S_CLUB_COMPETE_USER_LIST)userData!).UserList.OrderByDescending(static member => member.Score));
        memberAdapter.SetCount(modelList.Count);
    }

    private void Bind(UINode cell, int index)
    {
        var member = modelList[index];
        var points = Ui.Column(
            Ui.Pill(UIExtension.GetUIEntityAssetName((int)CurrencyType.GuildCompetePoint), $"{member.Score}", 42),
            Ui.Text(Texts.Get("UI/GuildCompete/TasksDone", member.FinishTaskCount), Role.Tiny, 1).Sized(150, 26)
        );
        points.CrossAlign = Align.End;
        ((SocialClubMemberHolder)cell).UpdateData(member.UserInfo, index + 1, points);
    }
}
