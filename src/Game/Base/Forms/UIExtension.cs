namespace Vantry.Game;

/// <summary>The groups of forms. <see cref="GameEntry"/> says which lies above which.</summary>
public enum UIGroupId : byte
{
    Main,
    Default,
    Dialog,
    Tips,
    Guide,
    Loading,
}

/// <summary>Opens and closes forms by their ids, and finds the pictures for configuration ids.</summary>
public static partial class UIExtension
{
    private const int c_Priority = 50;
    internal const string Avatar = "UIAvatar/UIAvatar";
    internal const string ImageEntity = "UIImageEntity/UIImageEntity";

    /// <summary>Returns the serial id of the form; null if it is open already, or doesn't exist.</summary>
    public static int? OpenUIForm(this UIComponent ui, UIFormId uiFormId, object? userData = null) =>
        ui.OpenUIFormAndSetPriority(uiFormId, c_Priority, userData);

    public static int? OpenUIFormAndSetPriority(this UIComponent ui, UIFormId uiFormId, int priority, object? userData = null)
    {
        var row = GameEntry.ConfigTable.Tables.DTUIForm.GetById((int)uiFormId);
        if (row == null)
        {
            Log.Warning($"Can not load UI form '{uiFormId}' from data table.");
        }

        if (row == null || !Templates.Has(row.AssetName))
        {
            // Without a message, the player's tap would seem to do nothing.
            TipsForm.ShowMessage(Texts.Get("Tips/NothingOpen"));
            return null;
        }

        return !row.AllowMultiInstance && ui.IsOpenOrLoading(uiFormId)
            ? null
            : ui.OpenUIForm(AssetUtility.GetUIFormAssetPath(row.AssetName), row.UIGroupName, priority, row.PauseCoveredUIForm, userData);
    }

    /// <summary>The open form with this id, in the given group or in any; null if there is none.</summary>
    public static UGuiForm? GetUIForm(this UIComponent ui, UIFormId uiFormId, string uiGroupName = "")
    {
        var form = ui.GetUIForm(AssetUtility.GetUIFormAssetPath(uiFormId.ToString())) as UGuiForm;
        return uiGroupName == "" || form?.UIGroup.Name == uiGroupName ? form : null;
    }

    public static bool IsOpenOrLoading(this UIComponent ui, int serialId) => ui.HasUIForm(serialId) || ui.IsLoadingUIForm(serialId);

    public static bool IsOpenOrLoading(this UIComponent ui, UIFormId uiFormId)
    {
        string path = AssetUtility.GetUIFormAssetPath(uiFormId.ToString());
        return ui.HasUIForm(path) || ui.IsLoadingUIForm(path);
    }

    public static bool HasUIForm(this UIComponent ui, UIFormId uiFormId, string uiGroupName = "") =>
        ui.GetUIForm(uiFormId, uiGroupName) != null;

    public static void CloseUIForm(this UIComponent ui, UIFormId uiFormId)
    {
        if (ui.GetUIForm(uiFormId) is { } form)
        {
            ui.CloseUIForm(form);
        }
    }

    /// <summary>Closes all forms of these groups, including those that are still loading.</summary>
    public static void CloseUIForm(this UIComponent ui, params ReadOnlySpan<UIGroupId> groups)
    {
        foreach (var id in groups)
        {
            var group = ui.GetUIGroup(id);
            int[] loading = [.. ui.GetLoadingSerialIds(group)];
            foreach (var form in group.Forms.ToArray())
            {
                ui.CloseUIForm(form);
            }

            foreach (int serialId in loading)
            {
                ui.CloseUIForm(serialId);
            }
        }
    }

    public static UIGroup GetUIGroup(this UIComponent ui, UIGroupId id) => ui.GetUIGroup(id.ToString())!;

    /// <summary>Whether a group has no form that is open or loading.</summary>
    public static bool IsIdle(this UIComponent ui, UIGroupId id)
    {
        var group = ui.GetUIGroup(id);
        return group.CurrentUIForm == null && !ui.GetLoadingSerialIds(group).Any();
    }

    /// <summary>Shows a question or notice. Before the login the answer is always "confirm".</summary>
    public static void OpenDialog(this UIComponent ui, DialogParams dialogParams) => ui.OpenDialogForm(UIFormId.DialogForm, dialogParams);

    public static void OpenDialogTips(this UIComponent ui, DialogParams dialogParams) =>
        ui.OpenDialogForm(UIFormId.DialogTipsForm, dialogParams);

    public static void OpenDialogImg(this UIComponent ui, DialogParams dialogParams) =>
        ui.OpenDialogForm(UIFormId.DialogImageForm, dialogParams);

    /// <summary>Opens the form that describes an item and says where to get it.</summary>
    public static void OpenItemAccessForm(
        this UIComponent ui,
        int configId,
        bool isShowExchange = false,
        int needCount = 0,
        int rewardNum = 0
    ) =>
        ui.OpenUIForm(
            UIFormId.ItemAccessForm,
            new ItemAccessFormParam(
                configId,
                ItemAccessManager.Instance.GetMode(configId, 0, needChackChest: false),
                isShowExchange,
                needCount,
                rewardNum
            )
        );

    /// <summary>Announces a finished task, once only. If the form for that was open already, it is updated and returned.</summary>
    public static UIForm? OpenTaskTipForm(this UIComponent ui, TaskTipParams taskTipParams)
    {
        string announced = SettingManager.TaskTipsInfo;
        string task = taskTipParams.TaskID.ToString(CultureInfo.InvariantCulture);
        if (Guides.Instance.IsGuideRunning || announced.Split('|').Contains(task))
        {
            return null;
        }

        var form = ui.GetUIForm(UIFormId.TaskTipForm);
        if (form == null && ui.IsOpenOrLoading(UIFormId.TaskTipForm))
        {
            // The form is loading for another task. This one is announced when it is open.
            Scope.Program.Delay(0, () => ui.OpenTaskTipForm(taskTipParams));
            return null;
        }

        SettingManager.TaskTipsInfo = announced == "" ? task : $"{announced}|{task}";
        if (form != null)
        {
            ui.RefocusUIForm(form, taskTipParams);
            return form;
        }

        ui.OpenUIForm(UIFormId.TaskTipForm, taskTipParams);
        return null;
    }

    /// <summary>Forgets that tasks were announced, because they have started again and can be finished again.</summary>
    public static void ForgetTaskTips(Predicate<int> isNew)
    {
        string[] announced = SettingManager.TaskTipsInfo.Split('|');
        string[] remaining = Array.FindAll(announced, id => !(int.TryParse(id, out int task) && isNew(task)));
        if (remaining.Length != announced.Length)
        {
            SettingManager.TaskTipsInfo = string.Join('|', remaining);
        }
    }

    public static void UnCannotResolveHost() =>
        GameEntry.UI.OpenDialog(new DialogParams { Title = Texts.Get("Common/Tips"), Message = Texts.Get("UI/Connection/ServerNotFound") });

    /// <summary>Tells the player that the server has gone, and restarts the game.</summary>
    public static void UnConnected()
    {
        GameEntry.UI.OpenUIForm(
            UIFormId.DialogForm,
            new DialogParams
            {
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get("UI/Connection/ServerGone"),
                OnClosed = static () => GameEntry.Shutdown(ShutdownType.Restart),
            }
        );
    }

    /// <summary>Confirms a question, because forms can't be shown before the login.</summary>
    public static void OpenNativeDialog(DialogParams dialogParams) => dialogParams.OnClickConfirm?.Invoke(dialogParams.UserData);

    /// <summary>The name of the picture for a configuration id; "" if it has none. A group of rewards has that of its first.</summary>
    public static string GetUIEntityAssetName(int configId)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return tables.GetConfigIdType(configId) switch
        {
            ConfigIdType.CurrencyId when tables.DTItemCurrencyDef.GetOrDefault(configId) is { } row => $"Item/{row.Prefab}",
            ConfigIdType.ElfId when tables.DTElfConfig.GetOrDefault(configId) is { } row => $"Elf/{row.FigureName}",
            ConfigIdType.ItemId when tables.DTItemDef.GetOrDefault(configId) is { } row => $"Item/{row.Prefab}",
            ConfigIdType.UserPersonalityId when tables.DTUserPersonality.GetOrDefault(configId) is { } row =>
                $"UserPersonality/{row.Prefab}",
            ConfigIdType.HomeItemId when tables.DTHomeItemDef.GetOrDefault(configId) is { } row => $"HomeItem/{row.Prefab}",
            ConfigIdType.StageItemId when tables.DTStageItemDef.GetOrDefault(configId) is { } row => $"Item/{row.Prefab}",
            ConfigIdType.RoleId when configId == tables.DTGlobalConstant.Data.PlayerRoleId => Avatar,
            ConfigIdType.ClothSuitId => Avatar,
            ConfigIdType.ClothItemId => ImageEntity,
            ConfigIdType.ElfClothId when tables.DTElfCloth.GetOrDefault(configId) is { } row => $"Elf/{row.Prefab}",
            ConfigIdType.EmojiId when tables.DTEmoji.GetOrDefault(configId) is { } row => $"Emoji/{row.Prefab}",
            ConfigIdType.RewardGroupId when tables.DTRewardGroup.GetOrDefault(configId)?.RewardList is [[var first, ..], ..] =>
                GetUIEntityAssetName(first.ID),
            ConfigIdType.PostCardIDRange when tables.DTPostcard.GetOrDefault(configId) is { } row => $"Item/Travel/{row.PostCardGroupIcon}",
            _ => "",
        };
    }

    private static void OpenDialogForm(this UIComponent ui, UIFormId uiFormId, DialogParams dialogParams)
    {
        if (GameEntry.Procedure.GetCurrentProcedure() is { UseNativeDialog: true })
        {
            OpenNativeDialog(dialogParams);
            return;
        }

        ui.OpenUIForm(uiFormId, dialogParams);
    }
}
