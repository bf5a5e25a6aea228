using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private static List<CommonRewardInfo> Rewards => [new(1, 120), new(2, 30), new(3, 5)];

    private static string[] Neighbours =>
        [
            Localize("Peachy", "小桃子"),
            Localize("Left of the Sea", "海的左边"),
            Localize("Corn Again", "又是玉米"),
            Localize("Half a Shell", "半只贝壳"),
            Localize("Night Light", "小夜灯"),
            Localize("Asleep by Nine", "九点睡"),
            Localize("Rope and Aye", "缆绳先生"),
        ];

    private static string Localize(string english, string chinese) =>
        GameEntry.Localization.Language is Language.ChineseSimplified or Language.ChineseTraditional ? chinese : english;

    [Sample(UIFormId.PlotStoryForm)]
    private static object Story() => new PlotStoryParams(PlotStoryMode.OnItsOwn, 232012);

    [Sample(UIFormId.DialogForm)]
    private static object Dialog() =>
        new DialogParams
        {
            Mode = DialogButtons.CancelConfirm,
            ContentMode = DialogContent.Price,
            Title = Texts.Get("UI/DialogForm/Complement/Title"),
            Message = Texts.Get("UI/DialogForm/Complement/Desc", "Gold", 200),
            ItemEntityID = 3,
            Amount = "60",
            OnClickToggle = static _ => { },
        };

    [Sample(UIFormId.DialogTipsForm)]
    private static object DialogTips() =>
        new DialogParams { Title = Texts.Get("UITips/LoginLoveTipsTitle"), Message = Texts.Get("UITips/LoginLoveTips") };

    [Sample(UIFormId.DialogImageForm)]
    private static object DialogImage() =>
        new DialogParams
        {
            Mode = DialogButtons.CancelConfirm,
            Title = Texts.Get("Common/Tips"),
            Message = Texts.Get("UI/InfoBar/SellConfirm", "Shell", 12),
            ItemEntityID = 210101,
            ItemName = "Shell",
        };

    [Sample(UIFormId.GameplayDetailsForm)]
    private static object Gameplay() => "Merge";

    [Sample(UIFormId.RuleTipForm)]
    private static object Rules() =>
        new RuleTipFormParam
        {
            BGPath = "Activity/MatchSuperEleven/Big/gg_jlsm",
            RuleDescKey = "MatchSuperEleven",
            DescList = [.. Enumerable.Range(1, 3).Select(static line => Texts.Get($"UI/MatchSuperEleven/PlayHelp{line}"))],
        };

    [Sample(UIFormId.PowerRiseForm)]
    private static object PowerRise() => new PowerRiseParam(38, 8);

    [Sample(UIFormId.RewardInfoForm)]
    private static object Reward() =>
        new ParamReward(
            [.. Rewards, new(7, 9), new(13, 2)],
            static () => CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(default, [.. Rewards, new(7, 9), new(13, 2)])
        );

    [Sample(UIFormId.CommonRewardPreviewShowForm)]
    private static object Preview() => new CommonRewardPreviewShowFormParam(Rewards, Texts.Get("Common/Tips"));

    [Sample(UIFormId.SceneTipDescForm)]
    private static object SceneTip() => new SceneTipDescFormParam(Texts.Get("UI/Connection/StartAgain"), Vector3.Zero);

    [Sample(UIFormId.GlassPotForm)]
    private static object Pot()
    {
        const int oyster = 210102;
        const int pot = 300401;
        var copy = new CommonMap.ITEM
        {
            ConfigId = pot,
            ItemConfigId = oyster,
            ExpireTime = (uint)TimeUtility.GetClientEpochTimestamp() + 3600,
        };
        var entity = new GlassPotEntity();
        entity.SetCtrl(new MergeItemCtrl(ItemMgr.AnalysisServerItemData(copy)!));
        return entity;
    }

    [Sample(UIFormId.AdvertForm)]
    private static object Advert() => new AdvertFormParam(6, static _ => { });

    [Sample(UIFormId.PaymentForm)]
    private static object Payment() =>
        new PaymentFormParam(new OrderInfo("10001", Texts.Get("Product/10001"), "", "", "", 6, 6), static _ => { });

    [Sample(UIFormId.ItemAccessForm)]
    private static object ItemAccess() =>
        new ItemAccessFormParam(1, ItemAccessManager.Instance.GetMode(1, 0, needChackChest: false), isShowExchange: true, 20);

    [Sample(UIFormId.UnlockMergeFogForm)]
    private static object Fog()
    {
        FogMgr.Instance.CreateFogArea(1);
        return 1;
    }

    [Sample(UIFormId.UnlockOperateFogForm)]
    private static object CloudrowFog() => FogArea.Create(101, GameEntry.ConfigTable.Tables.DTFogArea[101]);

    [Sample(UIFormId.PlayerLevelUpForm)]
    private static object? LevelUp()
    {
        UserDataManager.Instance.PlayerLevelUpInfos.Add(
            new User.USER_LEVEL_UP_ONE
            {
                Level = 9,
                Resource = new CommonMap.RESOURCE
                {
                    ChangeCurrency = new CommonMap.CURRENCY
                    {
                        Gold = 100,
                        Diamond = 5,
                        Wood = 30,
                    },
                },
            }
        );
        return null;
    }
}
