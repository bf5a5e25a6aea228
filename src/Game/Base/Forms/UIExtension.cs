namespace Vantry.Game;

/// <summary>Levels of the screen, lowest first.</summary>
public enum UIGroupId : byte
{
    Main,
    Default,
    Dialog,
    Tips,
    Guide,
    Loading
}

/// <summary>Opens and closes forms by their ids, and knows where the pictures of things are.</summary>
public static partial class UIExtension
{
    private const int c_Priority = 50;
    internal const string Avatar = "UIAvatar/UIAvatar", ImageEntity = "UIImageEntity/UIImageEntity";

    /// <summary>The serial id, or none when the form is open already or has no row.</summary>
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
            // Whoever tapped something gets a word.
            TipsForm.ShowMessage(Texts.Say("还没有开放"));
            return null;
        }
        return !row.AllowMultiInstance && ui.IsOpenOrLoading(uiFormId)
            ? null
            : ui.OpenUIForm(AssetUtility.GetUIFormAssetPath(row.AssetName), row.UIGroupName, priority, row.PauseCoveredUIForm, userData);
    }

    /// <summary>The open form with this id, in one group or in any.</summary>
    public static UGuiForm? GetUIForm(this UIComponent ui, UIFormId uiFormId, string uiGroupName = "")
    {
        var form = ui.GetUIForm(AssetUtility.GetUIFormAssetPath(uiFormId.ToString())) as UGuiForm;
        return uiGroupName == "" || form?.UIGroup.Name == uiGroupName ? form : null;
    }

    public static bool IsOpenOrLoading(this UIComponent ui, int serialId) => ui.HasUIForm(serialId) || ui.IsLoadingUIForm(serialId);

    public static bool IsOpenOrLoading(this UIComponent ui, UIFormId uiFormId) =>
        AssetUtility.GetUIFormAssetPath(uiFormId.ToString()) is var path && (ui.HasUIForm(path) || ui.IsLoadingUIForm(path));

    public static bool HasUIForm(this UIComponent ui, UIFormId uiFormId, string uiGroupName = "") =>
        ui.GetUIForm(uiFormId, uiGroupName) != null;

    public static void CloseUIForm(this UIComponent ui, UIFormId uiFormId)
    {
        if (ui.GetUIForm(uiFormId) is { } form)
        {
            ui.CloseUIForm(form);
        }
    }

    /// <summary>Closes every form of these levels, also those that still load.</summary>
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

    /// <summary>Nothing open and nothing on its way in this level.</summary>
    public static bool IsIdle(this UIComponent ui, UIGroupId id) =>
        ui.GetUIGroup(id) is var group && group.CurrentUIForm == null && !ui.GetLoadingSerialIds(group).Any();

    /// <summary>Asks the player, if the player can be asked.</summary>
    public static void OpenDialog(this UIComponent ui, DialogParams dialogParams) => ui.Ask(UIFormId.DialogForm, dialogParams);

    public static void OpenDialogTips(this UIComponent ui, DialogParams dialogParams) => ui.Ask(UIFormId.DialogTipsForm, dialogParams);
    public static void OpenDialogImg(this UIComponent ui, DialogParams dialogParams) => ui.Ask(UIFormId.DialogImageForm, dialogParams);

    /// <summary>Tells what a thing is and where to get it.</summary>
    public static void OpenItemAccessForm(this UIComponent ui, int configId, bool isShowExchange = false, int needCount = 0) =>
        ui.OpenUIForm(UIFormId.ItemAccessForm,
            new ItemAccessFormParam(configId, ItemAccessManager.Instance.GetMode(configId, 0, false), isShowExchange, needCount));

    /// <summary>Tells that a task is done: once for each task, ever. Returns the form when it was open already and took the news.</summary>
    public static UIForm? OpenTaskTipForm(this UIComponent ui, TaskTipParams taskTipParams)
    {
        string told = SettingManager.TaskTipsInfo, task = taskTipParams.TaskID.ToString(CultureInfo.InvariantCulture);
        if (GuideManager.Instance.IsGuideRunning || told.Split('|').Contains(task))
        {
            return null;
        }
        SettingManager.TaskTipsInfo = told == "" ? task : $"{told}|{task}";
        if (ui.GetUIForm(UIFormId.TaskTipForm) is { } form)
        {
            ui.RefocusUIForm(form, taskTipParams);
            return form;
        }
        ui.OpenUIForm(UIFormId.TaskTipForm, taskTipParams);
        return null;
    }

    /// <summary>What begins anew may be announced anew when it is done.</summary>
    public static void ForgetTaskTips(Predicate<int> isNew)
    {
        string[] told = SettingManager.TaskTipsInfo.Split('|'), still = Array.FindAll(told, id => !(int.TryParse(id, out int task) && isNew(task)));
        if (still.Length != told.Length)
        {
            SettingManager.TaskTipsInfo = string.Join('|', still);
        }
    }

    public static void UnCannotResolveHost() => GameEntry.UI.OpenDialog(new DialogParams
    {
        Mode = 1, ContentMode = 1, Title = Texts.Say("提示"), Message = Texts.Say("无法解析目标主机！！！")
    });

    /// <summary>The server has gone for good: there is nothing left but to start again.</summary>
    public static void UnConnected()
    {
        GameEntry.UI.OpenUIForm(UIFormId.DialogForm, new DialogParams
        {
            Mode = 1, ContentMode = 1, Title = Texts.Say("提示"), Message = Texts.Say("服务器断开，请重新启动！！！"),
            OnClosed = static () => GameEntry.Shutdown(ShutdownType.Restart)
        });
    }

    /// <summary>Before the login nobody can be asked: the answer is yes.</summary>
    public static void OpenNativeDialog(DialogParams dialogParams) => dialogParams.OnClickConfirm?.Invoke(dialogParams.UserData);

    /// <summary>The name of a thing's picture, or "".</summary>
    public static string GetUIEntityAssetName(int configId)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return tables.GetConfigIdType(configId) switch
        {
            ConfigIdType.CurrencyId when tables.DTItemCurrencyDef.GetOrDefault(configId) is { } row => $"Item/{row.Prefab}",
            ConfigIdType.ElfId when tables.DTElfConfig.GetOrDefault(configId) is { } row => $"Elf/{row.Prefab}",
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
            ConfigIdType.PostCardIDRange when tables.DTPostcard.GetOrDefault(configId) is { } row => $"Item/Travel/{row.PostCardGroupIcon}",
            _ => ""
        };
    }

    private static void Ask(this UIComponent ui, UIFormId uiFormId, DialogParams dialogParams)
    {
        if (GameEntry.Procedure.GetCurrentProcedure() is { UseNativeDialog: true })
        {
            OpenNativeDialog(dialogParams);
            return;
        }
        ui.OpenUIForm(uiFormId, dialogParams);
    }
}
