using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class SharingTest : PlayTest
{
    private const int c_Anything = 10203, c_Gold = 1;

    [Fact]
    public void A_picture_of_a_form_is_kept_and_pays_once()
    {
        Enter();
        GameEntry.ToolsManager.savePath = Path.Combine(Folder, "Pictures", "Vantry.png");
        int gold = UserDataManager.Instance.GetCurrencyOrProps(c_Gold);
        for (int i = 0; i < 2; i++)
        {
            var form = Hand.Open(UIFormId.UserInfoForm);
            GameEntry.UISubView.OpenUISubView(UISubViewId.ShareView, new ShareParam(form, c_Anything, 0));
            Hand.Wait(1);
            Hand.Tap("BtnShare");
            Hand.Wait(1);
            using var picture = SKBitmap.Decode(GameEntry.ToolsManager.savePath);
            Assert.Equal((Screen.Width, Screen.Height), (picture.Width, picture.Height));
            Hand.WaitFor("its pay", () => UserDataManager.Instance.GetCurrencyOrProps(c_Gold) == gold + 50);
            GameEntry.UI.CloseUIForm(UIGroupId.Default);
            Hand.Wait(1);
        }
    }
}
