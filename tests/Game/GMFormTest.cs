using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class GMFormTest : PlayTest
{
    [Fact]
    public void Testers_find_things_by_category_and_give_or_take_them()
    {
        Enter();
        Hand.Open(UIFormId.GMForm);
        Hand.Tap("Search_InputField");
        Hand.Type("huob");
        Hand.Wait(0.2f);
        Hand.Tap("HuoBi");
        Hand.Tap("Gold（200）");
        Hand.Tap("Cacle_NumInputField");
        Hand.Type("25");
        Hand.Tap("BtnCacleIncrease");
        Hand.WaitFor("the gold", () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Gold) == 225);
        Hand.WaitFor("the reward", () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(GameEntry.UI.GetUIForm(UIFormId.RewardInfoForm)!);

        Hand.Tap("Gold（225）");
        Hand.Tap("BtnCacleReduce");
        Hand.WaitFor("less gold", () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Gold) == 200);
    }

    [Theory]
    [InlineData("2024-01-02 03:04:05", true)]
    [InlineData("2024-1-2 3:04:05", false)]
    [InlineData("", false)]
    public void A_time_is_read_in_one_form_only(string text, bool isRead) => Assert.Equal(
        isRead ? TimeUtility.ToEpochSeconds(new DateTime(2024, 1, 2, 3, 4, 5, DateTimeKind.Local)) : 0, GMManager.GetTimeStamp(text));
}
