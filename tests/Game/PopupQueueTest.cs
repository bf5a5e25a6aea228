using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class PopupQueueTest : PlayTest
{
    [Fact]
    public void Pop_ups_come_one_after_another_even_two_of_one_form()
    {
        Enter();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        List<int> seen = [];
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.AnnouncementForm), (Action)(() => seen.Add(1)));
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.AnnouncementForm), (Action)(() => seen.Add(2)));
        for (int i = 1; i <= 2; i++)
        {
            Hand.WaitFor("the notices", static () => GameEntry.UI.HasUIForm(UIFormId.AnnouncementForm));
            GameEntry.UI.CloseUIForm(UIFormId.AnnouncementForm);
            Hand.WaitFor("their end", () => seen.Count == i);
        }
        Assert.Equal([1, 2], seen);
        Assert.Null(GameEntry.UIPopupMgr.CurrentUIPopupParams);
    }
}
